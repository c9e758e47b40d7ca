/** The size of values on the wire. Measuring one costs about as much as sending it, so do it once. */

const SLICE_LENGTH = 8192;

const encoder = new TextEncoder();

/**
 * Encodes in slices, since encoding megabytes at once takes several times as long. A slice that cuts a character counts 2
 * bytes more.
 */
export function utf8Length(text: string): number {
  let bytes = 0;
  for (let start = 0; start < text.length; start += SLICE_LENGTH) {
    bytes += encoder.encode(text.slice(start, start + SLICE_LENGTH)).length;
  }
  return bytes;
}

/** 0 for a value that JSON can't represent. */
export function estimateJsonPayloadBytes(value: unknown): number {
  if (value === null || value === undefined) return 0;
  try {
    return utf8Length(JSON.stringify(value) ?? '');
  } catch {
    return 0;
  }
}
