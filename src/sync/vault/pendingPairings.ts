/** The devices that wait for this computer to trust them, as its daemon lists them. */
import { z } from 'zod';
import { asJsonObject } from '@/utils/json';
import { readRows } from '@/utils/lenient';

export type PendingPairing = z.infer<typeof PendingPairingSchema>;

const PendingPairingSchema = z.object({
  pairId: z.string().min(1),
  deviceName: z.string().catch(''),
  deviceId: z.union([z.string(), z.number().transform(String)]).catch(''),
  expiresAtMs: z.number().catch(0),
});

export function parsePending(data: unknown): PendingPairing[] {
  return readRows(asJsonObject(data).pending, PendingPairingSchema);
}

/** The one to decide on: of those that are neither dismissed nor over, the one that ends first. */
export function nextPending(
  list: readonly PendingPairing[],
  dismissed: ReadonlySet<string>,
  now: number,
): PendingPairing | null {
  const open = list.filter(({ pairId, expiresAtMs }) => expiresAtMs > now && !dismissed.has(pairId));
  return open.sort((a, b) => a.expiresAtMs - b.expiresAtMs)[0] ?? null;
}

/** Of the requests of one device only the last: the device no longer shows the codes of those before. */
export function lastOfEachDevice(list: readonly PendingPairing[]): PendingPairing[] {
  return list.filter(
    (request) =>
      !list.some((other) => isOfSameDevice(other, request) && other.expiresAtMs > request.expiresAtMs),
  );
}

export function isOfSameDevice(a: PendingPairing, b: PendingPairing): boolean {
  return a.pairId === b.pairId || (a.deviceId !== '' && a.deviceId === b.deviceId);
}
