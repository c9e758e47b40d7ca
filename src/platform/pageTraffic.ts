/**
 * Reads what a page posts to the app, and measures it. Each message takes time of the app's one thread and nothing else
 * limits them, so a page that posts without end would freeze the app.
 */
import { parseJson } from '@/utils/json';

/** The limit in short messages: this many at once, and then one every two milliseconds. */
const FULL = 1000;
const DRAINED_PER_MS = 0.5;
const CHARS_PER_MESSAGE = 20_000;
const MESSAGES_PER_READING_MS = 5;
/** The most that one reading counts for, since a busy device may pause the app in the middle of it. */
const READING_MAX_MS = 150;

/**
 * Takes the function that gets a message's data, and returns the value of its JSON text, or the text itself if it is
 * none. Don't parse it again: for deeply nested texts that takes much longer than their length suggests, and only this
 * reading is measured. Returns null once the page has posted too much.
 */
export type PageReader = (getData: () => unknown) => { message: unknown } | null;

export function createPageReader(now: () => number = () => performance.now()): PageReader {
  let level = 0;
  let at = now();
  return (getData) => {
    const start = now();
    const text = textOfData(getData());
    const chars = text?.length ?? 0;
    // A text of this length is refused whatever it says, and parsing it could take seconds.
    const message = chars < FULL * CHARS_PER_MESSAGE ? (parseJson(text) ?? text) : null;
    const end = now();
    const cost =
      1 + chars / CHARS_PER_MESSAGE + Math.min(end - start, READING_MAX_MS) * MESSAGES_PER_READING_MS;
    level = Math.min(FULL, Math.max(0, level - (start - at) * DRAINED_PER_MS) + cost);
    at = end;
    return level < FULL ? { message } : null;
  };
}

/** An object becomes JSON, so that nothing in it can surprise those who expect JSON, such as a cycle. */
function textOfData(data: unknown): string | undefined {
  if (typeof data === 'string') return data;
  try {
    return JSON.stringify(data);
  } catch {
    // A message that can't be converted to JSON is ignored.
  }
}
