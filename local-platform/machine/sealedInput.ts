/** Opens what clients seal for this machine. Each key has one purpose and opens one message. */
import { randomUUID } from 'node:crypto';
import sodium from 'libsodium-wrappers';
import { OperationError } from '../contract';

/**
 * One instance keeps the private halves of the key pairs it issues, while the public half goes to
 * the client.
 */
export class SealedInput<Purpose> {
  /**
   * Held in memory alone, so a challenge that is still open is lost when the process ends.
   */
  #challenges = new Map<string, { privateKey: Uint8Array; purpose: Purpose }>();

  async issue(purpose: Purpose) {
    // The sodium functions and constants work only after this. The synchronous open relies on an
    // earlier issue having waited for it.
    await sodium.ready;
    const { publicKey, privateKey } = sodium.crypto_box_keypair();
    const challengeId = randomUUID();
    this.#challenges.set(challengeId, { privateKey, purpose });
    return { challengeId, publicKey: Buffer.from(publicKey).toString('base64') };
  }

  open(challengeId: string, sealed: string): { text: string; purpose: Purpose } {
    const challenge = this.#challenges.get(challengeId);
    // Removed before the box is opened, so a failed attempt uses up the key as well.
    this.#challenges.delete(challengeId);
    if (!challenge) throw new OperationError('This key has been used already. Begin again.');
    const { privateKey, purpose } = challenge;
    return { text: openBox(Buffer.from(sealed, 'base64'), privateKey), purpose };
  }
}

/** A box begins with the sender's public key and the nonce. */
function openBox(box: Uint8Array, privateKey: Uint8Array): string {
  const nonceAt = sodium.crypto_box_PUBLICKEYBYTES;
  // With a public key of 32 bytes and a nonce of 24, the nonce fills bytes 32 to 55 and the sealed
  // text begins at 56.
  const sealedAt = nonceAt + sodium.crypto_box_NONCEBYTES;
  try {
    const message = sodium.crypto_box_open_easy(
      box.subarray(sealedAt),
      box.subarray(nonceAt, sealedAt),
      box.subarray(0, nonceAt),
      privateKey,
    );
    return new TextDecoder().decode(message);
  } catch {
    // A box that is too short, altered or sealed for another key ends here, with the same message
    // for each case.
    throw new OperationError('The machine cannot open this.');
  }
}
