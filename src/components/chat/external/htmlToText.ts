/** The text of a mail's HTML. Any stranger can send one, so every step takes time linear in its length. */

/** Stops at the next "<", so that no stretch is scanned twice. */
const TAG = /<[^<>]*>/g;
const LINE_END = /<br\s*\/?>|<\/(?:p|div|tr|li|h[1-9])>/gi;
const ENTITIES = new Map(Object.entries({ nbsp: ' ', amp: '&', lt: '<', gt: '>', quot: '"', '#39': "'" }));

export function htmlToText(html: string): string {
  const visible = replaceElements(html, /<(script|style)\b/gi, () => '');
  return replaceElements(visible, /<(a)\s[^<>]*>/gi, linkText)
    .replace(LINE_END, '\n')
    .replace(TAG, '')
    .replace(/&(#?\w+);/g, (entity, name: string) => ENTITIES.get(name) ?? entity)
    .split('\n')
    .map((line) => line.trimEnd())
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

/** Replaces each element up to its nearest closing tag. The first group of `opening` is the element's name. */
function replaceElements(
  html: string,
  opening: RegExp,
  replace: (openingTag: string, content: string) => string,
): string {
  // Where one search for a closing tag has failed, every later one would fail too.
  const neverClosed = new Set<string>();
  let text = '';
  let done = 0;
  for (let start = opening.exec(html); start; start = opening.exec(html)) {
    const name = start[1]?.toLowerCase() ?? '';
    if (neverClosed.has(name)) continue;
    const closing = new RegExp(`</${name}\\s*>`, 'gi');
    closing.lastIndex = opening.lastIndex;
    const end = closing.exec(html);
    if (!end) {
      neverClosed.add(name);
      continue;
    }
    text += html.slice(done, start.index) + replace(start[0], html.slice(opening.lastIndex, end.index));
    done = closing.lastIndex;
    opening.lastIndex = done;
  }
  return text + html.slice(done);
}

function linkText(openingTag: string, content: string): string {
  const [, doubleQuoted, singleQuoted] = /href=(?:"([^"]*)"|'([^']*)')/i.exec(openingTag) ?? [];
  const address = doubleQuoted ?? singleQuoted;
  return address === undefined ? content : `${content.replace(TAG, '').trim()} ${address}`;
}
