import { readdirSync } from 'node:fs';
import { basename, join } from 'node:path';
import { expect, test } from 'vitest';

const HELPERS = /^(index|plural)\.ts$|\.test\.ts$/;

const languages = readdirSync(__dirname, { withFileTypes: true })
  .filter((entry) => entry.isDirectory())
  .map(({ name }) => name);

/** Each namespace of a language's folder as "file: namespace". */
async function placesIn(language: string): Promise<string[]> {
  const files = readdirSync(join(__dirname, language)).filter((file) => !HELPERS.test(file));
  const places = files.map(async (file) => {
    const subject = (await import(join(__dirname, language, file)))[basename(file, '.ts')];
    return Object.keys(subject).map((namespace) => `${file}: ${namespace}`);
  });
  return (await Promise.all(places)).flat();
}

test.each(languages)('%s has each namespace once, in the same file as English', async (language) => {
  const [places, english] = await Promise.all([placesIn(language), placesIn('en')]);
  const table = (await import(join(__dirname, language, 'index.ts')))[language];

  // Joining the files drops the first of two namespaces with one name, and all of a forgotten file.
  expect(places.map((place) => place.split(': ')[1]).sort()).toEqual(Object.keys(table).sort());
  expect(places.filter((place) => !english.includes(place))).toEqual([]);
});
