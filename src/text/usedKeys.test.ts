import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { en } from './en';
import { findEntry } from './textTable';

const SOURCES = join(__dirname, '..');

test('every key that the sources give to t has an English text', () => {
  const files = readdirSync(SOURCES, { recursive: true, encoding: 'utf8' }).filter(
    (file) => /\.tsx?$/.test(file) && !/\.test\.tsx?$/.test(file),
  );
  const used = files.flatMap((file) =>
    [...readFileSync(join(SOURCES, file), 'utf8').matchAll(/\bt\(\s*(['"])(.*?)\1/g)].map(
      ([, , key = '']) => ({
        file,
        key,
      }),
    ),
  );
  const unknown = used.filter(({ key }) => !['string', 'function'].includes(typeof findEntry(en, key)));

  expect(used.length).toBeGreaterThan(0);
  expect(unknown).toEqual([]);
});
