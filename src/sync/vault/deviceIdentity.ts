/** Who this device is to the machines that trust it, and by which keys it knows those machines again. */
import { z } from 'zod';
import { decodeBase64, encodeBase64 } from '@/encryption/base64';
import { secureRandomBytes } from '@/encryption/randomBytes';
import { ed25519PublicKey } from '@/encryption/signatures';
import { openKeyValueStore } from '@/platform/keyValueStore';
import type { SecretStore } from '@/platform/secretStore';
import { secureKey } from '@/platform/secureKey';
import { parseJson } from '@/utils/json';
import { randomUUID } from '@/utils/randomUUID';

export type DeviceTrustStore = SecretStore;

export type DeviceIdentity = {
  deviceId: string;
  /** Its Ed25519 key pair grows from these 32 bytes. */
  seed: Uint8Array;
  /** The Base64 text that machines receive. */
  publicKey: string;
};

/** A machine that has accepted this device for this account. */
export type MachinePin = z.infer<typeof MachinePinSchema>;

const SEED_BYTES = 32;
const IDENTITY_KEY = 'device-trust.identity.v1';

const IdentitySchema = z.object({ deviceId: z.string().min(1), seed: z.string().min(1) });
const MachinePinSchema = z.object({
  machineId: z.string(),
  accountId: z.string(),
  hostPublicKey: z.string(),
});

/**
 * Encrypted on phones, by a key of their secure storage. A browser has none: there the seed lies beside the account's
 * tokens, and whoever reads those can also act as this device.
 */
export function deviceTrustStore(): DeviceTrustStore {
  return openKeyValueStore('device-trust', { encryptionKey: () => secureKey('device-trust') });
}

/** Created on first use. It reads and writes in one step, so that an installation has only one. */
export function loadIdentity(store: DeviceTrustStore): DeviceIdentity {
  const stored = IdentitySchema.safeParse(parseJson(store.getString(IDENTITY_KEY) ?? '')).data;
  if (stored) return identityOf(stored.deviceId, decodeBase64(stored.seed));
  const created = identityOf(randomUUID(), secureRandomBytes(SEED_BYTES));
  const { deviceId, seed } = created;
  store.set(IDENTITY_KEY, JSON.stringify({ deviceId, seed: encodeBase64(seed) }));
  return created;
}

function identityOf(deviceId: string, seed: Uint8Array): DeviceIdentity {
  return { deviceId, seed, publicKey: encodeBase64(ed25519PublicKey(seed)) };
}

export function loadPin(store: DeviceTrustStore, machineId: string, accountId: string): MachinePin | null {
  const stored = parseJson(store.getString(pinKey(machineId, accountId)) ?? '');
  return MachinePinSchema.safeParse(stored).data ?? null;
}

export function savePin(store: DeviceTrustStore, pin: MachinePin): void {
  store.set(pinKey(pin.machineId, pin.accountId), JSON.stringify(pin));
}

export function forgetPin(store: DeviceTrustStore, machineId: string, accountId: string): void {
  store.delete(pinKey(machineId, accountId));
}

const pinKey = (machineId: string, accountId: string) => `device-trust.pin.v1:${accountId}:${machineId}`;
