/** The machine's vault. It opens what clients seal for it, and gives them a reference in the secret's place. */
import { randomUUID } from 'node:crypto';
import sodium from 'libsodium-wrappers';
import { OperationError, type RecordStore } from '../contract';

const REFERENCE_PREFIX = 'secret://vault/';
const HINT_LENGTH = 4;

const secretKey = (reference: string) => `machine/vault/${reference}`;

export class Vault {
  /** The secret halves of the keys to which something may still be sealed. Each serves once. */
  #challenges = new Map<string, Uint8Array>();

  constructor(private readonly store: RecordStore) {}

  async begin() {
    await sodium.ready;
    const { publicKey, privateKey } = sodium.crypto_box_keypair();
    const challengeId = randomUUID();
    this.#challenges.set(challengeId, privateKey);
    return { challengeId, publicKey: Buffer.from(publicKey).toString('base64') };
  }

  /** No model is really called with the secret, so that only its end is kept, by which the user knows it again. */
  submit(challengeId: string, sealed: string) {
    const privateKey = this.#challenges.get(challengeId);
    this.#challenges.delete(challengeId);
    if (!privateKey) throw new OperationError('This key has been used already. Begin again.');
    const secret = open(Buffer.from(sealed, 'base64'), privateKey);
    const reference = `${REFERENCE_PREFIX}${randomUUID()}`;
    this.store.set(secretKey(reference), secret.slice(-HINT_LENGTH));
    return { reference };
  }

  /** The end of the secret behind the reference, if there is one. */
  hint(reference: string): string | undefined {
    return this.store.get<string>(secretKey(reference));
  }
}

/** A box begins with the sender's public key and the nonce. */
function open(box: Uint8Array, privateKey: Uint8Array): string {
  const nonceAt = sodium.crypto_box_PUBLICKEYBYTES;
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
    throw new OperationError('The vault cannot open this.');
  }
}
