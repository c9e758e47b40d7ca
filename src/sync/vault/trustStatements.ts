/** The statements that devices and machines sign for each other, and the code by which people compare their keys. */
import { decodeBase64, encodeBase64 } from '@/encryption/base64';
import { sha256 } from '@/encryption/sha256';
import { signEd25519, verifyEd25519 } from '@/encryption/signatures';
import { nowOf } from '@/utils/otherClocks';
import { randomUUID } from '@/utils/randomUUID';
import type { DeviceIdentity, MachinePin } from './deviceIdentity';

type StatementPurpose = 'secure-input-begin' | 'secure-input-submit' | 'secure-input-key' | 'sas';

/** The signature that goes with a request. */
export type DeviceAuth = { deviceId: string; ts: number; nonce: string; signature: string };

/** A key to which one value may be sealed, as a machine gives it. */
type IssuedKey = { challengeId: string; publicKey: string; hostSignature?: string };

const DOMAIN = 'norvo.device-trust.v1';
const FIELD_MAX_BYTES = 512;
// biome-ignore lint/suspicious/noControlCharactersInRegex: a line feed in a field would shift the others.
const CONTROL_CHARACTER = /[\u0000-\u001f\u007f-\u009f]/;

/** One field a line. Fails on a field that is empty, too long or could pass for two. */
export function statement(purpose: StatementPurpose, fields: readonly string[]): Uint8Array {
  const encoder = new TextEncoder();
  const isSound = (field: string) =>
    field !== '' && !CONTROL_CHARACTER.test(field) && encoder.encode(field).length <= FIELD_MAX_BYTES;
  if (!fields.every(isSound)) throw new Error('invalid signed field');
  return encoder.encode([DOMAIN, purpose, ...fields].join('\n'));
}

/** Six digits that both sides work out from what they exchanged: they differ when someone between them changed a key. */
export function sas(
  hostPublicKey: string,
  devicePublicKey: string,
  hostNonce: string,
  deviceNonceHex: string,
): string {
  return comparisonCode(
    sha256(statement('sas', [hostPublicKey, devicePublicKey, hostNonce, deviceNonceHex])),
  );
}

export function comparisonCode(digest: Uint8Array): string {
  const number = new DataView(digest.buffer, digest.byteOffset).getUint32(0);
  return String(number % 1_000_000).padStart(6, '0');
}

/** Dated by the machine's clock: it may refuse what seems to have been signed at another time. */
export function signAuth(
  { deviceId, seed }: DeviceIdentity,
  { machineId, accountId }: MachinePin,
  purpose: 'secure-input-begin' | 'secure-input-submit',
  extraFields: readonly string[],
  now = nowOf(machineId),
): DeviceAuth {
  const nonce = randomUUID();
  const signed = statement(purpose, [machineId, accountId, deviceId, String(now), nonce, ...extraFields]);
  return { deviceId, ts: now, nonce, signature: encodeBase64(signEd25519(signed, seed)) };
}

/** Whether the pinned machine itself issued the key, for this plugin and action. Never fails. */
export function verifyIssuedKey(
  { hostPublicKey }: MachinePin,
  { challengeId, publicKey, hostSignature }: IssuedKey,
  pluginId: string,
  action: string,
): boolean {
  if (!hostSignature) return false;
  try {
    const signed = statement('secure-input-key', [challengeId, publicKey, pluginId, action]);
    return verifyEd25519(signed, decodeBase64(hostSignature), decodeBase64(hostPublicKey));
  } catch {
    return false;
  }
}
