/** How big something is on the wire. A count costs about as much as sending the value: one for each is enough. */

const SLICE_LENGTH = 8192;

const encoder = new TextEncoder();

/** By slices, since encoding megabytes at once takes several times as long. One that cuts a character counts 2 more. */
export function utf8Length(text: string): number {
  let bytes = 0;
  for (let start = 0; start < text.length; start += SLICE_LENGTH) {
    bytes += encoder.encode(text.slice(start, start + SLICE_LENGTH)).length;
  }
  return bytes;
}

/** 0 for what JSON can't hold. */
export function estimateJsonPayloadBytes(value: unknown): number {
  if (value === null || value === undefined) return 0;
  try {
    return utf8Length(JSON.stringify(value) ?? '');
  } catch {
    return 0;
  }
}
