/**
 * Reference links in a text that is still being written. Agents define the URLs at its very end: until then, a link
 * shows its text alone, and a definition never shows.
 */
import { referenceName } from '@/components/markdown/inlineLinks';
import { definedReference } from '@/components/markdown/parseMarkdown';

/** In prose, brackets right after a word or another bracket are an index. */
const REFERENCE_LINK = /(?<![\w\])])\[[^[\]]+\]\[([^[\]]+)\]/g;
const DEFINITION_BEGINNING = /^ {0,3}\[([^[\]]*)(\](?::[ \t]*\S*(?:[ \t]+(?:["'(].*)?)?)?)?$/;
const FENCE = /^\s*(?:```|~~~)/m;

/** The names of the definitions for which the links of a text wait. */
export function referencedNames(text: string): string[] {
  return [...text.matchAll(REFERENCE_LINK)].map(([, name = '']) => referenceName(name));
}

/** @param isUnfinished the last line is still being written */
export function withoutDefinitions(text: string, names: ReadonlySet<string>, isUnfinished: boolean): string {
  if (names.size === 0 || !text.includes('[') || FENCE.test(text)) return text;
  const lines = text.split('\n');
  const isHidden = (line: string, index: number) =>
    isUnfinished && index === lines.length - 1
      ? mayDefine(line, names)
      : names.has(definedReference(line) ?? '');
  return lines.filter((line, index) => !isHidden(line, index)).join('\n');
}

function mayDefine(line: string, names: ReadonlySet<string>): boolean {
  const [, begun, rest] = DEFINITION_BEGINNING.exec(line) ?? [];
  if (begun === undefined) return false;
  const name = referenceName(begun);
  return rest ? names.has(name) : [...names].some((known) => known.startsWith(name));
}

/** Defines what the links of a part refer to, without a URL. */
export function withPlainReferences(markdown: string): string {
  const names = [...new Set(referencedNames(markdown))];
  return names.map((name) => `[${name}]: <>\n`).join('') + markdown;
}
