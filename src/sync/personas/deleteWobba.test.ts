/*
 * Checks the deletion of a persona from the question of whether it is allowed to the route taken
 * afterwards. The flow gets its dialogs, removal and navigation as actions, so a case can replace
 * one of them and compare the recorded steps with the outcome.
 */
import { expect, test } from 'vitest';
import { UnansweredChange } from '@/utils/rpcError';
import {
  canDeleteWobba,
  confirmAndDeleteWobba,
  isExternalWobbaWorkdir,
  routeAfterWobbaDelete,
  type WobbaDeleteActions,
  wobbaDeleteCopy,
} from './deleteWobba';
import { ROOT, THREADS, XENA } from './personas.fixture';

// Backslashes and trailing slashes are evened out first. A name that starts with a dot counts as
// the user's folder, and so does "my.norvo", because ".norvo" must be a whole path part.
test.each([
  ['/home/u/.norvo/wobba/work', false],
  ['C:\\Users\\u\\.norvo-dev\\main\\wobba\\x\\', false],
  ['  ', false],
  ['/home/u/.norvo/wobba/.hidden', true],
  ['/home/u/.norvo/other/x', true],
  ['/home/u/my.norvo/wobba/x', true],
  ['/home/u/project', true],
])('%s is a folder of the user: %s', (workdir, isExternal) => {
  expect(isExternalWobbaWorkdir(workdir)).toBe(isExternal);
});

test('neither the default persona nor one on a machine without that capability can be deleted', () => {
  expect(canDeleteWobba(XENA, 'supported')).toBe(true);
  expect(canDeleteWobba(XENA, 'unknown')).toBe(false);
  expect(canDeleteWobba(ROOT, 'supported')).toBe(false);
  expect(canDeleteWobba(null, 'supported')).toBe(false);
});

// A row's own action replaces the recording one, so its step is absent from the list: "a no"
// records nothing at all. "xwobba_delete_default" is a plain failure because the code must match
// as a whole word.
test.each([
  ['a yes', {}, ['ask', 'remove', 'look where we are', 'forget', 'go to /'], 'deleted'],
  ['a no', { confirm: async () => false }, [], 'cancelled'],
  [
    'a refusal',
    { remove: () => Promise.reject(new Error('rpc error: wobba_delete_default (code 3)')) },
    ['ask', "alert: Your default Wobba can't be deleted."],
    'refused',
  ],
  [
    'a failure',
    { remove: () => Promise.reject(new Error('xwobba_delete_default')) },
    ['ask', 'alert: Something went wrong. You can try again.'],
    'failed',
  ],
  [
    'a lost answer',
    { remove: () => Promise.reject(new UnansweredChange('timeout')) },
    ['ask', `alert: ${new UnansweredChange('timeout').message}`],
    'failed',
  ],
])('after %s', async (_, actions, expected, outcome) => {
  const steps: string[] = [];
  const note =
    <Answer>(step: string, answer: Answer) =>
    () => {
      steps.push(step);
      return answer;
    };
  const all: WobbaDeleteActions = {
    confirm: note('ask', Promise.resolve(true)),
    remove: note('remove', Promise.resolve()),
    fallbackRoute: note('look where we are', '/'),
    afterDelete: note('forget', undefined),
    navigate: (route) => steps.push(`go to ${route}`),
    alert: (_title, message) => steps.push(`alert: ${message}`),
    ...actions,
  };
  expect(await confirmAndDeleteWobba(XENA, wobbaDeleteCopy('Xena'), all)).toBe(outcome);
  expect(steps).toEqual(expected);
});

// Null means that the app stays where it is. The persona shown last counts only at the root, and
// an empty path is read as the root; elsewhere the path decides, as for Xena's thread.
test.each([
  ['/wobba/xena', 'root', '/'],
  ['/session/xena-task', 'root', '/'],
  ['/wobba/root', 'xena', null],
  ['/', 'root', null],
  ['', 'xena', '/'],
])('at %s, where %s was shown last, the app goes to %s', (pathname, currentWobbaId, route) => {
  const shown = { pathname, currentWobbaId, wobbas: [ROOT, XENA], threadsByWobba: THREADS };
  expect(routeAfterWobbaDelete({ deletedId: 'xena', ...shown })).toBe(route);
});
