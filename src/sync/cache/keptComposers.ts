/**
 * What the composers hold besides their text, and the images of messages that are still to be sent, as JSON: too much for the
 * small store that has the words. Each window keeps what its composers hold, which another one takes over once that window
 * has closed or reloaded.
 */
import { asyncKeyValueStore } from '@/platform/asyncKeyValueStore';
import { inTurnOfWindows, openWindows, THIS_WINDOW } from '@/platform/openWindows';
import { asJsonObject, parseJson } from '@/utils/json';
import { createKeyQueue } from '@/utils/keyQueue';
import { mayWriteRecords } from '../settings/recordsOwner';

const PREFIX = 'composer:';
const IMAGES_PREFIX = 'unsent-images:';
/** About twenty pictures and a few large files that are still being uploaded. */
const MAX_LENGTH = 64 * 1024 * 1024;

const writes = createKeyQueue();

const keyOf = (sessionId: string, windowId: string) => `${PREFIX}${sessionId}/${windowId}`;
const imagesKeyOf = (sessionId: string, messageId: string) => `${IMAGES_PREFIX}${sessionId}/${messageId}`;

/** `read` is called when the earlier writes are done. Null removes the record. Fails when the store has no room. */
export function keepComposer(sessionId: string, read: () => string | null): Promise<void> {
  const key = keyOf(sessionId, THIS_WINDOW);
  return writes.run(key, async () => {
    const text = read();
    if (!mayWriteRecords()) return;
    if (text !== null && text.length <= MAX_LENGTH) return asyncKeyValueStore.setItem(key, text);
    await asyncKeyValueStore.removeItem(key);
    if (text !== null) throw new Error('The composer holds too much to be kept');
  });
}

/** Hands over what closed windows have left. Each record is deleted once `take` has kept it anew. */
export function takeKeptComposers(sessionId: string, take: (text: string) => Promise<void>): Promise<void> {
  return inTurnOfWindows(PREFIX + sessionId, async () => {
    const open = await openWindows();
    const start = keyOf(sessionId, '');
    for (const key of await keysFrom(start)) {
      if (open.has(key.slice(start.length))) continue;
      const text = await asyncKeyValueStore.getItem(key);
      if (text !== null) await take(text);
      await asyncKeyValueStore.removeItem(key);
    }
  });
}

/** Null removes the record. Fails when the store has no room. */
export function keepUnsentImages(sessionId: string, messageId: string, text: string | null): Promise<void> {
  const key = imagesKeyOf(sessionId, messageId);
  return writes.run(key, async () => {
    if (text === null) await asyncKeyValueStore.removeItem(key);
    else if (mayWriteRecords()) await asyncKeyValueStore.setItem(key, text);
  });
}

export function loadUnsentImages(sessionId: string, messageId: string): Promise<string | null> {
  return asyncKeyValueStore.getItem(imagesKeyOf(sessionId, messageId));
}

/** The conversations whose composers hold pictures or files, in any window. */
export async function sessionsWithKeptFiles(): Promise<string[]> {
  const sessionIds = new Set<string>();
  for (const key of await keysFrom(PREFIX)) {
    const { images, attachments } = asJsonObject(parseJson(await asyncKeyValueStore.getItem(key)));
    const holdsFiles = [images, attachments].some((files) => Array.isArray(files) && files.length > 0);
    if (holdsFiles) sessionIds.add(key.slice(PREFIX.length, key.lastIndexOf('/')));
  }
  return [...sessionIds];
}

/** Without a session, all that is kept here: for a sign-out, which a failure must not stop. */
export async function forgetKeptComposers(sessionId?: string): Promise<void> {
  const starts = sessionId === undefined ? [PREFIX, IMAGES_PREFIX] : [keyOf(sessionId, '')];
  try {
    await writes.allSettled();
    for (const start of starts) await asyncKeyValueStore.multiRemove(await keysFrom(start));
  } catch {
    // A store that can't be opened has kept nothing either.
  }
}

async function keysFrom(start: string): Promise<string[]> {
  return (await asyncKeyValueStore.getAllKeys()).filter((key) => key.startsWith(start));
}
