const HOLDS_DATA = /"[^"]*"\s*:\s*["\d[{tfn-]/;
/** The end of a key at the beginning of the excerpt, and the beginning of one at its end. */
const CUT_KEYS = /^[^"\s]*":\s*(?=["\d[{-]|true|false|null)|[{,]"[^"\s]*$/g;
const HOLDS_TABLE = /\|\s*:?-{2,}|\|\s+\|/;

/**
 * An excerpt of markdown in plain words. It may begin and end anywhere, also within a table or the data of an interface, and
 * its lines may have been joined.
 */
export function plainExcerpt(excerpt: string): string {
  let text = excerpt
    .replace(/!?\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/```[\w/+-]*|`|\*\*/g, '')
    .replace(/(^|\s)#{1,6}\s/g, '$1');
  const uncut = text.replace(CUT_KEYS, '');
  if (uncut !== text || HOLDS_DATA.test(text)) {
    text = uncut
      .replace(/"([^"]*)"\s*:\s*/g, '$1: ')
      .replace(/["{}[\]]+/g, '')
      .replace(/,(?=\S)/g, ', ');
  }
  if (HOLDS_TABLE.test(text)) {
    text = text.replace(/\|(?:\s*:?-{2,}:?\s*\|?)+/g, '|').replace(/\s*\|[\s|]*/g, ' · ');
  }
  return text
    .replace(/\s+/g, ' ')
    .replace(/^[\s·:,]+|[\s·:,]+$/g, '')
    .trim();
}
