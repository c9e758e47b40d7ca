/** What the type check can't see of a translation: that its texts insert the same values as the English ones. */
import { describe, expect, test } from 'vitest';
import { en } from './en';
import { type LoadTextTable, languageTables } from './languageTables';
import { findEntry, type TextEntry, type TextTable } from './textTable';

type Value = string | number | boolean | readonly string[] | null;

/** Values that only choose a form, such as a plural, and the ones that are no text. */
const NO_TEXT: Record<string, readonly Value[]> = {
  code: [7],
  enabled: [true, false],
  labels: [['‹labels›']],
  multiple: [true, false],
  switchable: [true, false],
};

/** What an entry says when every value names itself, such as "‹count› files", and when there is one of each. */
function said(entry: TextEntry): string[] {
  if (typeof entry === 'string') return [entry];
  const rounds: ((name: string) => Value)[] = [
    (name) => NO_TEXT[name]?.[0] ?? `‹${name}›`,
    (name) => NO_TEXT[name]?.at(-1) ?? `‹${name}›`,
    (name) => NO_TEXT[name]?.[0] ?? (/count|seconds|minutes|files/i.test(name) ? 1 : `‹${name}›`),
  ];
  return rounds.map((valueOf) => entry(new Proxy({}, { get: (_, name) => valueOf(String(name)) })));
}

const insertedIn = (text: string) => [...new Set(text.match(/‹\w+›/g))].sort().join(' ');
const edgesOf = (text: string) => [text.match(/^\s*/)?.[0], text.match(/\s*$/)?.[0]];

function keysOf(table: TextTable, path = ''): string[] {
  return Object.entries(table).flatMap(([step, entry]) =>
    typeof entry === 'object' ? keysOf(entry, `${path}${step}.`) : `${path}${step}`,
  );
}

const textAt = (table: TextTable, key: string): string[] => {
  const entry = findEntry(table, key);
  if (entry === undefined || typeof entry === 'object') throw new Error(`No text under ${key}`);
  return said(entry);
};

describe.each(Object.entries(languageTables))('%s', (_, load: LoadTextTable) => {
  test('inserts the values that English inserts, and keeps the blanks around a part of a sentence', async () => {
    const table = await load();
    const differences = keysOf(en).flatMap((key) => {
      const [english, translated] = [textAt(en, key), textAt(table, key)];
      const isSame = english.every((text, round) => {
        const other = translated[round] ?? '';
        return insertedIn(text) === insertedIn(other) && String(edgesOf(text)) === String(edgesOf(other));
      });
      return isSame ? [] : [{ key, english, translated }];
    });
    expect(differences).toEqual([]);
  });
});
