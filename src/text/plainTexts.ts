/** The texts of a language that phones read from a file. scripts/largeTexts.js tells how it is made. */
import type { TextEntry, TextTable } from './textTable';

/** Every second entry of a list names the value to insert. */
export type PlainTexts = { [step: string]: string | string[] | PlainTexts };

/** Joins them with the texts that are computed, which come from the language's modules. */
export function withPlainTexts(computed: TextTable, texts: PlainTexts): TextTable {
  const table: Record<string, TextEntry | TextTable> = {};
  for (const step of new Set([...Object.keys(texts), ...Object.keys(computed)])) {
    const text = texts[step];
    const entry = computed[step];
    if (typeof entry === 'string' || typeof entry === 'function') table[step] = entry;
    else if (typeof text === 'string') table[step] = text;
    else if (Array.isArray(text)) table[step] = (values: object) => filledIn(text, values);
    else table[step] = withPlainTexts(entry ?? {}, text ?? {});
  }
  return table;
}

/** Fails without values, as a text that is a function does. */
function filledIn(pieces: readonly string[], values: object): string {
  return pieces.map((piece, at) => (at % 2 ? `${Reflect.get(values, piece)}` : piece)).join('');
}
