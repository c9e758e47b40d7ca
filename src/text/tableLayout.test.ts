import { readdirSync } from 'node:fs';
import { basename, join } from 'node:path';
import { expect, test } from 'vitest';
import { en } from './en';

const HELPERS = /^(index|first|home|pages|plural)\.ts$|\.test\.ts$/;

const entriesOf = (table: object) =>
  Object.entries(table).flatMap(([name, entries]) => Object.keys(entries).map((entry) => `${name}.${entry}`));

// Joining the files drops the first of two texts with one key, and all of a forgotten file.
test('each of the English texts, by which all languages are typed, stands in one file', async () => {
  const files = readdirSync(join(__dirname, 'en')).filter((file) => !HELPERS.test(file));
  const subjects = files.map(
    async (file) => (await import(join(__dirname, 'en', file)))[basename(file, '.ts')],
  );
  const entries = (await Promise.all(subjects)).flatMap(entriesOf);
  expect(entries.sort()).toEqual(entriesOf(en).sort());
});
