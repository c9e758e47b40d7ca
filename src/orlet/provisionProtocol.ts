/**
 * The values that a phone and a home agent box exchange over Bluetooth during its set-up. Each is the UTF-8 text of one
 * JSON value; only the credentials may take several writes.
 */
import { z } from 'zod';
import { QR_LOGIN_PREFIX } from '@/auth/account/qrLogin';
import { asJsonObject, parseJson, textOf } from '@/utils/json';
import { readRows } from '@/utils/lenient';

export const ORLET_SERVICE_UUID = '6e0a0001-c7e0-4c3a-9b1e-7374a7102a01';
/** Readable: the Wi-Fi networks that the box sees. */
export const ORLET_SCAN_UUID = '6e0a0002-c7e0-4c3a-9b1e-7374a7102a01';
/** Writable: credentials and commands. */
export const ORLET_CRED_UUID = '6e0a0003-c7e0-4c3a-9b1e-7374a7102a01';
/** Notifies: the progress of joining a network. */
export const ORLET_STATUS_UUID = '6e0a0004-c7e0-4c3a-9b1e-7374a7102a01';
/** Readable, and notifies: the progress of adding the box to an account. */
export const ORLET_ENROLL_UUID = '6e0a0005-c7e0-4c3a-9b1e-7374a7102a01';

export const ORLET_NAME_PREFIX = 'Norvo-';
export const CRED_CHUNK_BYTES = 180;

const NO_RSSI = -999;

export type WifiNetwork = {
  ssid: string;
  /** In percent. */
  signal: number;
  security: string;
};

export type BoxStatus =
  | { state: 'idle' }
  | { state: 'connecting'; ssid: string }
  | { state: 'connected'; ssid: string; ip: string }
  | { state: 'failed'; ssid: string; err: string };

export type EnrollState =
  /** The box has no network yet, and so nothing to report. */
  | { state: 'offline' }
  /** It prepares its sign-in request. */
  | { state: 'starting' }
  /** The request waits for approval. */
  | { state: 'waiting'; url: string }
  /** The box belongs to an account. */
  | { state: 'bound' }
  | { state: 'failed'; err: string };

export type FoundBox = {
  id: string;
  name: string;
  /** In dBm. */
  rssi?: number | null;
};

const WifiRowSchema = z.object({
  s: z.string().min(1),
  r: z.number().catch(0),
  sec: z.string().catch(''),
});

/** The strongest network first. Of two rows with one name the first counts. */
export function decodeWifiList(value: string): WifiNetwork[] {
  const bySsid = new Map<string, WifiNetwork>();
  for (const { s: ssid, r: signal, sec: security } of readRows(parseJson(value), WifiRowSchema)) {
    if (!bySsid.has(ssid)) bySsid.set(ssid, { ssid, signal, security });
  }
  return [...bySsid.values()].sort((a, b) => b.signal - a.signal);
}

export function decodeBoxStatus(value: string): BoxStatus {
  const { state, ssid, ip, err } = asJsonObject(parseJson(value));
  if (state === 'connecting') return { state, ssid: textOf(ssid) };
  if (state === 'connected') return { state, ssid: textOf(ssid), ip: textOf(ip) };
  if (state === 'failed') return { state, ssid: textOf(ssid), err: textOf(err) };
  return { state: 'idle' };
}

export function decodeEnroll(value: string): EnrollState {
  const { state, url, err } = asJsonObject(parseJson(value));
  if (state === 'starting' || state === 'bound') return { state };
  if (state === 'failed') return { state, err: textOf(err) };
  if (state !== 'waiting') return { state: 'offline' };
  // Without a link there is nothing to approve yet.
  return textOf(url).startsWith(QR_LOGIN_PREFIX) ? { state, url: textOf(url) } : { state: 'starting' };
}

/** A chunk may end inside a character: the box joins the bytes before it reads them. */
export function encodeCredentialChunks(
  ssid: string,
  password: string,
  chunkBytes = CRED_CHUNK_BYTES,
): Uint8Array[] {
  if (!ssid) throw new Error('ssid required');
  if (chunkBytes < 1) throw new Error('chunk size must be positive');
  const bytes = encodeJson({ ssid, psk: password });
  return Array.from({ length: Math.ceil(bytes.length / chunkBytes) }, (_, at) =>
    bytes.subarray(at * chunkBytes, (at + 1) * chunkBytes),
  );
}

export const encodeRescan = (): Uint8Array => encodeJson({ cmd: 'rescan' });
export const encodeEnrollCmd = (): Uint8Array => encodeJson({ cmd: 'enroll' });

export function isOpenNetwork({ security }: WifiNetwork): boolean {
  return ['', '--'].includes(security.trim());
}

/** The box of that name, or without a name the one with the strongest signal; of equals the first. */
export function pickBox<Candidate extends { name: string; rssi?: number | null }>(
  candidates: readonly Candidate[],
  wantedName?: string | null,
): Candidate | null {
  const boxes = candidates.filter(isBox);
  const [picked] = wantedName ? boxes.filter(({ name }) => name === wantedName) : boxes.sort(bySignal);
  return picked ?? null;
}

/** A new list, the strongest signal first, in which the box stands once. Other devices are left out. */
export function upsertFound(found: readonly FoundBox[], box: FoundBox): FoundBox[] {
  if (!isBox(box)) return [...found];
  return [...found.filter(({ id }) => id !== box.id), box].sort(bySignal);
}

function isBox({ name }: { name: string }): boolean {
  return name.startsWith(ORLET_NAME_PREFIX);
}

function bySignal(a: { rssi?: number | null }, b: { rssi?: number | null }): number {
  return (b.rssi ?? NO_RSSI) - (a.rssi ?? NO_RSSI);
}

function encodeJson(value: object): Uint8Array {
  return new TextEncoder().encode(JSON.stringify(value));
}
