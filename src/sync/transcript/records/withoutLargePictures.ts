/** A longer record loses the bytes of its pictures before it is read: they would stay in memory with the transcript. */
export const MAX_INLINE_IMAGE_RECORD_CHARS = 512 * 1024;

/** Shorter values may be words that happen to use the Base64 alphabet. */
const PICTURE_MIN_CHARS = 1024;
/** Some JSON writers put a backslash before every slash. */
const NOT_BASE64 = /[^A-Za-z0-9+/=\\]|\\$/;

/** Empties the Base64 strings of a long JSON text. A tool's result may repeat its picture under the key "base64". */
export function withoutLargePictures(json: string): string {
  if (
    json.length <= MAX_INLINE_IMAGE_RECORD_CHARS ||
    !json.includes('"base64"') ||
    !json.includes('"image"')
  ) {
    return json;
  }
  let kept = '';
  let keptUpTo = 0;
  for (const key of json.matchAll(/"(?:data|base64)"\s*:\s*"/g)) {
    const start = key.index + key[0].length;
    const end = json.indexOf('"', start);
    if (end - start < PICTURE_MIN_CHARS || NOT_BASE64.test(json.slice(start, end))) continue;
    kept += json.slice(keptUpTo, start);
    keptUpTo = end;
  }
  return kept + json.slice(keptUpTo);
}
