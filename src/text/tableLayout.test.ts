import { readdirSync } from 'node:fs';
import { basename, join } from 'node:path';
import { expect, test } from 'vitest';
import { en } from './en';

const HELPERS = /^(index|first|home|pages|plural)\.ts$|\.test\.ts$/;

// Joining the files drops the first of two namespaces with one name, and all of a forgotten file.
test('each namespace of the English texts, by which all languages are typed, stands in one file', async () => {
  const files = readdirSync(join(__dirname, 'en')).filter((file) => !HELPERS.test(file));
  const subjects = files.map(
    async (file) => (await import(join(__dirname, 'en', file)))[basename(file, '.ts')],
  );
  const namespaces = (await Promise.all(subjects)).flatMap(Object.keys);
  expect(namespaces.sort()).toEqual(Object.keys(en).sort());
});
