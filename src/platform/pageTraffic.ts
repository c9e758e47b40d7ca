/**
 * Measures what a page posts to the app. Each message takes time of the app's one thread and nothing else limits them, so
 * a page that posts without end would freeze the app.
 */

/** The limit in short messages: this many at once, and then one every two milliseconds. */
const FULL = 1000;
const DRAINED_PER_MS = 0.5;
const CHARS_PER_MESSAGE = 20_000;
const MESSAGES_PER_READING_MS = 5;
/** The most that one reading counts for, since a busy device may pause the app in the middle of it. */
const READING_MAX_MS = 150;

/** Takes a message's length, and how long it took to read. Returns false once the page has posted too much. */
export type PageTraffic = (chars: number, readingMs?: number) => boolean;

export function measurePageTraffic(now: () => number = () => performance.now()): PageTraffic {
  let level = 0;
  let at = now();
  return (chars, readingMs = 0) => {
    const time = now();
    const quietMs = Math.max(0, time - at - readingMs);
    const cost =
      1 + chars / CHARS_PER_MESSAGE + Math.min(readingMs, READING_MAX_MS) * MESSAGES_PER_READING_MS;
    level = Math.min(FULL, Math.max(0, level - quietMs * DRAINED_PER_MS) + cost);
    at = time;
    return level < FULL;
  };
}
