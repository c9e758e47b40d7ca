import { join } from 'node:path';
import { expect, test } from 'vitest';
import { languageTexts } from '../../scripts/largeTexts';
import { languageTables } from './languageTables';
import { type PlainTexts, withPlainTexts } from './plainTexts';
import { TEXT_PARTS } from './textRuntime';
import { findEntry, joinTables, type TextTable } from './textTable';

const VALUES = { count: 3, name: '‹name›' };

function keysOf(table: TextTable, path = ''): string[] {
  return Object.entries(table).flatMap(([step, entry]) =>
    typeof entry === 'object' ? keysOf(entry, `${path}${step}.`) : `${path}${step}`,
  );
}

const said = (table: TextTable, key: string) => {
  const entry = findEntry(table, key);
  return typeof entry === 'function' ? entry(VALUES) : entry;
};

test.each(['es', 'ru', 'zh-Hant'] as const)(
  'the file of %s says what its modules say',
  { timeout: 60_000 },
  async (code) => {
    const parts = await Promise.all(TEXT_PARTS.map((part) => languageTables[code][part]()));
    const modules = parts.reduce<TextTable>(joinTables, {});
    const texts: PlainTexts = languageTexts(join(__dirname, code.replace('-', '')));
    const file = withPlainTexts({}, texts);
    const keys = keysOf(file);
    expect(keys.length).toBeGreaterThan(3000);
    expect(keys.map((key) => [key, said(file, key)])).toEqual(keys.map((key) => [key, said(modules, key)]));
    // What a module computes counts, also beside texts of the file.
    const both = withPlainTexts(modules, texts);
    expect(keysOf(both).sort()).toEqual(keysOf(modules).sort());
  },
);

test('a text without the values that it inserts fails', () => {
  const { files } = withPlainTexts({}, { files: ['', 'count', ' files'] });
  expect(files).toBeTypeOf('function');
  expect(files).toThrow(TypeError);
});
