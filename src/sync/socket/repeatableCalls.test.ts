import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { isRepeatable, REPEATABLE } from './repeatableCalls';

test('every operation that may be repeated is one that the app asks for', () => {
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter(
    (file) => /\.tsx?$/.test(file) && !file.includes('.test.') && !file.endsWith('repeatableCalls.ts'),
  );
  const source = sources.map((file) => readFileSync(join('src', file), 'utf8')).join('\n');
  const named = new Set([...source.matchAll(/['"`]([\w.-]+)['"`]/g)].map(([, name]) => name));
  expect([...REPEATABLE].filter((operation) => !named.has(operation))).toEqual([]);
});

test.each([
  ['list-sessions', {}, true],
  ['norvo-1:list-sessions', {}, true],
  ['create-scheduled-task', {}, false],
  ['plugin-rpc', { pluginId: 'norvo.memory', method: 'search' }, true],
  ['plugin-rpc', { pluginId: 'garden', method: 'search' }, false],
])('%s with %j may be repeated: %s', (method, params, may) => {
  expect(isRepeatable(method, params)).toBe(may);
});
