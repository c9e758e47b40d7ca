/*
 * Compiles short modules with this plugin alone and checks the printed code as text, so any
 * `export` that remains shows what the plugin left as it was.
 */
import { transformSync } from '@babel/core';
import { expect, test } from 'vitest';
import plainExports from './plainExports';

const compiled = (code: string) =>
  transformSync(code, { configFile: false, babelrc: false, plugins: [plainExports] })?.code;

test('only what never changes is exported by its value', () => {
  const code = compiled(`
    export const { one, two: [second] } = numbers;
    export class Box {}
    export let count = 0;
    export function add() { count += 1; }
  `);
  for (const name of ['one', 'second', 'Box']) expect(code).toContain(`exports.${name} = ${name};`);
  expect(code).toMatch(/export let count.*export function add/s);
  // `__esModule` is missing because two exports remain, and the plugin then leaves the marking to
  // the bundler.
  expect(code).not.toMatch(/export (const|class)|__esModule/);
});

test('a module that exports nothing else is still marked as one', () => {
  expect(compiled('export const one = 1;')).toMatch(/__esModule.*const one = 1;\s*exports\.one = one;/s);
});
