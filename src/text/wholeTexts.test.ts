/** Keeps punctuation in the texts, since it differs between languages. */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';

const SOURCES = join(__dirname, '..');

/** Such as `${t('a')}: ${value}` and `${t('a')} (${count})`. Full-width marks are the same in every language. */
const SET_OFF_BY_CODE = /\$\{t\([^`]*\)\}(?:: | \()/;

test('no label gets its colon or brackets from code', () => {
  const modules = readdirSync(SOURCES, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => /\.tsx?$/.test(file) && !/\.(test|fixture)\.tsx?$|^components\/dev\//.test(file));
  const wrong = modules.filter((file) => SET_OFF_BY_CODE.test(readFileSync(join(SOURCES, file), 'utf8')));
  expect(wrong).toEqual([]);
  expect(modules).toContain('text/en/common.ts');
});
