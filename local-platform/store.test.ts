/*
 * Runs the record store against a real file in a temporary folder of its own, made before a test
 * and removed after it. The tests close one store and open another on the same path, so what they
 * read back has come from the file and not from memory.
 */
import { appendFileSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { openRecordStore } from './store';

let folder: string;
let path: string;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'store-'));
  path = join(folder, 'records.jsonl');
});
afterEach(() => rmSync(folder, { recursive: true, maxRetries: 10 }));

test('records come back after a restart, in the order in which their keys were first written', async () => {
  const store = openRecordStore(path);
  store.set('a/2', { text: 'line\nbreak' });
  store.set('a/1', 1);
  store.set('b', true);
  store.set('a/2', 'changed');
  store.set('a/3', 3);
  store.delete('a/3');
  await store.close();

  const lines = () => readFileSync(path, 'utf8').trim().split('\n').length;
  // Five sets and one delete are six appended lines. JSON escapes the line break in the text, so
  // it adds none.
  expect(lines()).toBe(6);
  const reopened = openRecordStore(path);
  // Opening has already rewritten the file: only `a/2`, `a/1` and `b` still have a record.
  expect(lines()).toBe(3);
  expect(reopened.entries('a/')).toEqual([
    ['a/2', 'changed'],
    ['a/1', 1],
  ]);
  expect(reopened.get('a/3')).toBeUndefined();
  await reopened.close();
});

test("a line that a killed process left incomplete is ignored, and the next write isn't damaged", async () => {
  const store = openRecordStore(path);
  store.set('kept', 1);
  await store.close();
  // Has no line break at its end. If opening didn't rewrite the file, `next` would be appended to
  // this same line and be lost with it.
  appendFileSync(path, '["torn",{"text":"ha');

  const reopened = openRecordStore(path);
  reopened.set('next', 2);
  await reopened.close();
  const last = openRecordStore(path);
  expect(last.entries('')).toEqual([
    ['kept', 1],
    ['next', 2],
  ]);
  await last.close();
  expect(() => last.set('late', 3)).toThrow('is closed');
});
