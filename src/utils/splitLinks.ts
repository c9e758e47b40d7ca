/** A piece of a text; a web address has its `url`. */
export type LinkSegment = { text: string; url?: string };

/** An address ends before the punctuation of the sentence around it. */
const WEB_ADDRESS = /https?:\/\/[^\s<>"')\]），。]*[^\s<>"')\]），。.,;:!?*]/g;

/** Splits a text at its web addresses. The pieces together are the whole text. */
export function splitLinks(text: string): LinkSegment[] {
  const segments: LinkSegment[] = [];
  let end = 0;
  for (const { 0: url, index } of text.matchAll(WEB_ADDRESS)) {
    if (index > end) segments.push({ text: text.slice(end, index) });
    segments.push({ text: url, url });
    end = index + url.length;
  }
  if (end < text.length) segments.push({ text: text.slice(end) });
  return segments;
}
