/**
 * Devices that act for the signed-in user with a token of their own. The app itself acts as some of them, such as the
 * phone that gets the agents' replies as notifications, and keeps their tokens here.
 */
import { z } from 'zod';
import { parseJson } from '@/utils/json';
import { type CompanionKV, companionStore } from './companionStore';

const COMPANION_TOKEN_PREFIX = 'cmp_';

const WATCH_DEVICE_KIND = 'apple-watch';
export const PHONE_DEVICE_KIND = 'phone';
export const QUICK_ASK_DEVICE_KIND = 'quick-ask';

/** The kinds of device that this app itself acts as. */
const OWN_KINDS = [WATCH_DEVICE_KIND, PHONE_DEVICE_KIND, QUICK_ASK_DEVICE_KIND];

const DEFAULT_WATCH_NAME = 'Apple Watch';
const NAME_MAX_LENGTH = 80;

const CredentialSchema = z.object({
  serverUrl: z.string(),
  deviceId: z.string(),
  token: z.string().startsWith(COMPANION_TOKEN_PREFIX),
  createdAt: z.number().catch(0),
});

const MintedSchema = z.object({ deviceId: z.string(), token: z.string() });

export type CompanionDeviceCredential = z.infer<typeof CredentialSchema>;

/** `authedFetch`, or a stand-in for it. */
export type CompanionFetch = (url: string, request?: RequestInit) => Promise<Response>;

export type EnsureCompanionDevice = (options: {
  kv: CompanionKV;
  serverUrl: string;
  deviceName: string;
  fetch: CompanionFetch;
  kind?: string;
  now?: () => number;
}) => Promise<CompanionDeviceCredential>;

/** Registers the device with the server, unless that was done before. */
export const ensureCompanionDevice: EnsureCompanionDevice = async ({
  kv,
  serverUrl,
  deviceName,
  fetch,
  kind = WATCH_DEVICE_KIND,
  now = Date.now,
}) => {
  const known = readCachedDevice(kv, serverUrl, kind);
  if (known) return known;

  const name =
    deviceName.slice(0, NAME_MAX_LENGTH) || (kind === WATCH_DEVICE_KIND ? DEFAULT_WATCH_NAME : kind);
  const response = await fetch(`${serverUrl}/v1/companion/devices`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ kind, name }),
  });
  if (!response.ok) throw new Error(`companion device mint failed: ${response.status}`);
  const minted = MintedSchema.safeParse(await response.json());
  if (!minted.success) throw new Error('companion device mint: malformed response');

  const credential = { serverUrl, ...minted.data, createdAt: now() };
  kv.set(deviceKey(kind), JSON.stringify(credential));
  return credential;
};

/** Ignores a record that came from another server. */
export function readCachedDevice(
  kv: CompanionKV,
  serverUrl: string,
  kind = WATCH_DEVICE_KIND,
): CompanionDeviceCredential | null {
  const credential = CredentialSchema.safeParse(parseJson(kv.getString(deviceKey(kind)))).data;
  return credential?.serverUrl === serverUrl ? credential : null;
}

/** The registered devices of the server that this app itself acts as. */
export function ownDeviceIds(kv: CompanionKV, serverUrl: string): string[] {
  return OWN_KINDS.flatMap((kind) => readCachedDevice(kv, serverUrl, kind)?.deviceId ?? []);
}

export function clearCachedDevice(kv: CompanionKV, kind = WATCH_DEVICE_KIND): void {
  kv.delete(deviceKey(kind));
}

/**
 * After a device was unpaired: if this app acted as it, the next use registers it again instead of sending a dead
 * token.
 */
export function forgetUnpairedDevice(
  kv: CompanionKV,
  serverUrl: string,
  { id, kind }: { id: string; kind: string },
): void {
  if (readCachedDevice(kv, serverUrl, kind)?.deviceId === id) clearCachedDevice(kv, kind);
}

/** The tokens speak for the account that is leaving, and must not serve the next one. */
export function forgetCompanionDevices(kv: CompanionKV = companionStore()): void {
  for (const kind of OWN_KINDS) clearCachedDevice(kv, kind);
}

function deviceKey(kind: string): string {
  return `companion-device:${kind}`;
}
