/**
 * A small XML reader for office documents. It takes linear time for any input, and ignores entities that the document
 * defines.
 */

export type XmlElement = {
  /** Without its namespace. */
  name: string;
  /** By their full names, such as "r:id". */
  attributes: Readonly<Record<string, string | undefined>>;
  children: readonly XmlElement[];
  /** The text directly inside the element. */
  text: string;
};

/**
 * Attributes are a function so that a tag's attributes are parsed only when a reader asks for
 * them.
 */
export type XmlEvent =
  | { type: 'open'; name: string; attributes: () => Record<string, string | undefined> }
  | { type: 'close'; name: string }
  | { type: 'text'; text: string };

/**
 * Quoted values are matched whole, so the ">" in a="x>y" does not end the tag. The sticky flag
 * makes the match start exactly at lastIndex.
 */
const REST_OF_TAG = /[^"'>]*(?:"[^"]*"[^"'>]*|'[^']*'[^"'>]*)*>/y;
const ATTRIBUTE = /([^\s=/"']+)\s*=\s*(?:"([^"]*)"|'([^']*)')/g;
/**
 * Also bounds the recursion of descendants over a parsed tree.
 */
const DEPTH_MAX = 500;
const NAMED = new Map([
  ['lt', '<'],
  ['gt', '>'],
  ['amp', '&'],
  ['quot', '"'],
  ['apos', "'"],
]);

/**
 * Yields events as they are asked for, so a reader that stops early leaves the rest unread. An
 * unfinished tag or comment ends the events without an error, and closing tags are not matched
 * with opening ones.
 */
export function* readXml(xml: string): Generator<XmlEvent> {
  for (let at = 0; at < xml.length; ) {
    const tag = xml.indexOf('<', at);
    const textEnd = tag < 0 ? xml.length : tag;
    if (textEnd > at) yield { type: 'text', text: decodeEntities(xml.slice(at, textEnd)) };
    if (tag < 0) return;
    // Comments and CDATA also begin with "<!", so they must be tested before the general case.
    const [start, end] = xml.startsWith('<!--', tag)
      ? ['<!--', '-->']
      : xml.startsWith('<![CDATA[', tag)
        ? ['<![CDATA[', ']]>']
        : xml.startsWith('<?', tag) || xml.startsWith('<!', tag)
          ? ['<!', '>']
          : ['<', ''];
    if (end) {
      const endAt = xml.indexOf(end, tag + start.length);
      if (endAt < 0) return;
      // Entities are not decoded in CDATA, where "&amp;" stands for itself.
      if (end === ']]>') yield { type: 'text', text: xml.slice(tag + start.length, endAt) };
      at = endAt + end.length;
      continue;
    }
    // The expression is shared by all running readers. Its position is set right before the match
    // and read before the next yield, so readers that take turns do not disturb each other.
    REST_OF_TAG.lastIndex = tag + 1;
    const content = REST_OF_TAG.exec(xml)?.[0].slice(0, -1);
    if (content === undefined) return;
    at = REST_OF_TAG.lastIndex;
    if (content.startsWith('/')) {
      yield { type: 'close', name: localName(content.slice(1).trim()) };
      continue;
    }
    const name = localName(/^[^\s/]*/.exec(content)?.[0] ?? '');
    yield { type: 'open', name, attributes: () => readAttributes(content) };
    // A self-closing tag yields both events, so readers need no case of their own for it.
    if (content.endsWith('/')) yield { type: 'close', name };
  }
}

/**
 * Keeps the open elements on a stack whose first entry is a nameless root, so paths for find start
 * with the document's outermost element.
 */
export function parseXml(xml: string): XmlElement {
  type Draft = { name: string; attributes: XmlElement['attributes']; children: Draft[]; text: string };
  const root: Draft = { name: '', attributes: {}, children: [], text: '' };
  const open = [root];
  for (const event of readXml(xml)) {
    const parent = open.at(-1) ?? root;
    switch (event.type) {
      case 'text':
        parent.text += event.text;
        break;
      case 'open': {
        // The root counts too: 500 nested elements pass and the next one throws.
        if (open.length > DEPTH_MAX) throw new Error('The document is nested too deeply');
        const element: Draft = { name: event.name, attributes: event.attributes(), children: [], text: '' };
        parent.children.push(element);
        open.push(element);
        break;
      }
      case 'close':
        // The root is never popped, so surplus closing tags do no harm and later elements still
        // have a parent.
        if (open.length > 1) open.pop();
    }
  }
  return root;
}

/** The first element at a path of names, such as "spPr/xfrm/off". */
export function find(from: XmlElement | undefined, path: string): XmlElement | undefined {
  let element = from;
  // Takes the first match at each step and does not go back to try a later sibling. Once a step
  // finds nothing, the result stays undefined.
  for (const name of path.split('/')) element = element?.children.find((child) => child.name === name);
  return element;
}

export function childrenNamed(from: XmlElement | undefined, name: string): readonly XmlElement[] {
  return from?.children.filter((child) => child.name === name) ?? [];
}

/** All elements of that name, at any depth, in the order of the document. */
export function descendants(from: XmlElement | undefined, name: string): XmlElement[] {
  // A match is not searched further, so an element of the same name within it is not listed.
  return from?.children.flatMap((child) => (child.name === name ? [child] : descendants(child, name))) ?? [];
}

function readAttributes(content: string): Record<string, string | undefined> {
  const attributes: Record<string, string | undefined> = {};
  // The tag's own name has no "=" after it and is not matched. If a name occurs twice, the last
  // value wins.
  for (const [, name = '', double, single] of content.matchAll(ATTRIBUTE)) {
    attributes[name] = decodeEntities(double ?? single ?? '');
  }
  return attributes;
}

function decodeEntities(text: string): string {
  if (!text.includes('&')) return text;
  // Replaces in a single pass, so "&amp;lt;" becomes "&lt;" and is not decoded again. Unknown
  // names stay as written.
  return text.replace(/&(?:#x([\da-f]{1,6})|#(\d{1,7})|(\w{1,8}));/gi, (whole, hex, decimal, name) => {
    if (name) return NAMED.get(name) ?? whole;
    const code = hex ? Number.parseInt(hex, 16) : Number(decimal);
    // String.fromCodePoint throws above this limit, so such a reference is left as text.
    return code <= 0x10ffff ? String.fromCodePoint(code) : whole;
  });
}

function localName(name: string): string {
  // Without a colon indexOf gives -1, so the slice starts at 0 and keeps the whole name.
  return name.slice(name.indexOf(':') + 1);
}
