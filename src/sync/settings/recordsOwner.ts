/**
 * Whose records the default store holds. The stores in memory write their records back at any event (a draft even as
 * its page closes), so a window may write only while the device's owner is the one whose records it has in memory.
 */
import { z } from 'zod';
import { defaultKeyValueStore, onChangeElsewhere } from '@/platform/keyValueStore';
import { parseJson } from '@/utils/json';

const OWNER_KEY = 'records-owner';

const RecordsOwnerSchema = z.object({ userId: z.string(), server: z.string() });

export type RecordsOwner = z.infer<typeof RecordsOwnerSchema>;

/** The stored text of the owner whose records this window has in memory. */
let ownerInMemory = readOwnerText();
let hasReleased = false;

/** It stays the same after `releaseRecords`: memory is emptied only by a reload. */
export function recordsOwner(): RecordsOwner | null {
  const text = ownerInMemory ?? readOwnerText();
  return RecordsOwnerSchema.safeParse(parseJson(text)).data ?? null;
}

export function mayWriteRecords(): boolean {
  return !hasReleased && !recordsTakenElsewhere();
}

/** Whether this window is signing out or making way for another account, and will reload by itself. */
export function hasReleasedRecords(): boolean {
  return hasReleased;
}

/** Whether another window has signed this window's account out, or put another one in its place. */
export function recordsTakenElsewhere(): boolean {
  if (hasReleased) return false;
  const stored = readOwnerText();
  // What was written without an account, as in local mode, belongs to the first one that signs in.
  ownerInMemory ??= stored;
  return ownerInMemory !== stored;
}

export function onRecordsTakenElsewhere(listener: () => void): void {
  onChangeElsewhere('default', OWNER_KEY, () => {
    if (recordsTakenElsewhere()) listener();
  });
}

/** Lets this window write, in the name of the owner where there is one. */
export function claimRecords(owner: RecordsOwner | null): void {
  hasReleased = false;
  try {
    if (owner) defaultKeyValueStore.set(OWNER_KEY, JSON.stringify(owner));
  } catch {
    // A full store must not stop a sign-in; the next start claims the records again.
  }
  ownerInMemory = readOwnerText();
}

/** Ends this window's writing. Call it before the store is cleared, which ends that of the other windows. */
export function releaseRecords(): void {
  ownerInMemory ??= readOwnerText();
  hasReleased = true;
}

function readOwnerText(): string | undefined {
  try {
    return defaultKeyValueStore.getString(OWNER_KEY);
  } catch {
    // A store that can't be read has given this window nobody's records.
    return undefined;
  }
}
