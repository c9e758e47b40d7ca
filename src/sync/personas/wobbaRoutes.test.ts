/*
 * Checks the functions that tie addresses, new names, colours and conversations to personas, each
 * by a table of inputs and expected answers. The functions get all their data as arguments, so the
 * fixture's personas and threads are passed in directly and no store has to be filled.
 */
import { expect, test } from 'vitest';
import { ROOT, THREADS, XENA } from './personas.fixture';
import { nearestWobbaColorKey } from './wobbaColors';
import { isWobbaSession } from './wobbaRecords';
import { validateNewWobba, wobbaMainHref, workbenchActiveWobbaId } from './wobbaRoutes';

// An id under `/wobba/` is decoded and returned without a look at the list. One under `/session/`
// ends before the query and needs an owner, or the answer is null.
test.each([
  ['/wobba/a%20b/ideas', 'a b'],
  ['/session/xena-old?machineId=m', 'xena'],
  ['/session/root-task', 'root'],
  ['/session/nobody', null],
  ['/settings', null],
])('the page %s belongs to %s', (path, id) => {
  expect(workbenchActiveWobbaId(path, [ROOT, XENA], THREADS)).toBe(id);
});

test('a main conversation has an address, whatever its id', () => {
  expect([wobbaMainHref('a/b'), wobbaMainHref('')]).toEqual(['/session/a%2Fb', '/']);
});

// The checks run in order, and the first fault wins. `xena` gets past the duplicate check because
// case counts, so its memory mode is what fails. Only a whole name of one or two dots is refused,
// so `..xena` passes.
test.each([
  [' ', 'shared', 'Enter a name'],
  ['x'.repeat(41), 'shared', 'The name can have 40 characters at most'],
  ['..', 'shared', 'This name cannot be used for a folder'],
  ['a\\b', 'shared', 'This name cannot be used for a folder'],
  [' Xena', 'shared', 'Another Wobba has this name'],
  ['xena', 'none', 'Choose which memory it uses'],
  ['..xena', 'independent', null],
])('a new persona "%s" with the memory "%s": %s', (name, memoryMode, fault) => {
  expect(validateNewWobba({ name, memoryMode }, ['Xena '])).toBe(fault);
});

test.each([
  ['#5b8def', 'blue'],
  ['f33', 'red'],
  ['#FF3333', 'red'],
  ['#777', 'grey'],
  ['#00FF00', 'green'],
  ['salmon', 'blue'],
  [undefined, 'blue'],
])('the colour %s shows as %s', (color, key) => expect(nearestWobbaColorKey(color)).toBe(key));

// An empty `wobbaName` still counts. `liveCallOf` is matched without its outer spaces, and counts
// only beside a `sessionId`.
test.each([
  [{ wobbaName: '' }, true],
  [{ sessionId: 'xena-old' }, true],
  [{ sessionId: 'xena-task' }, true],
  [{ sessionId: 'xena-alias' }, false],
  [{ sessionId: 'call', liveCallOf: ' xena-main ' }, true],
  [{ sessionId: 'call', liveCallOf: ' ' }, false],
  [{ liveCallOf: 'xena-main' }, false],
])('%j is a conversation of a persona: %s', (conversation, expected) => {
  const personas = { wobbas: [ROOT, XENA], threadsByWobba: THREADS };
  expect(isWobbaSession({ sessionId: undefined, ...personas, ...conversation })).toBe(expected);
});
