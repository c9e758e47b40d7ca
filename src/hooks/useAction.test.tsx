// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { Modal } from '@/modal/modalManager';
import { MachineOfflineError } from '@/sync/socket/machineOffline';
import { drawHook } from '@/utils/drawHook.fixture';
import { UnansweredChange } from '@/utils/rpcError';
import { runAction, runEdit, useAction } from './useAction';

const alert = vi.spyOn(Modal, 'alert');
beforeEach(() => void alert.mockClear());

function open(parallelRows = false) {
  const operations = manualCalls<[], unknown>();
  const withKey = (key: string) => () => useAction({ key, parallelRows });
  const page = drawHook(withKey('a'), { memoised: true });
  const render = (key: string) => page.draw(withKey(key));
  const press = (...rows: string[]) =>
    act(() => {
      for (const row of rows) void page.now().run(operations.call, { row });
    });
  return { ...page, ...operations, render, press, busyRows: () => ['x', 'y'].filter(page.now().isBusy) };
}

test.each([
  [false, ['x']],
  [true, ['x', 'y']],
])('presses within one frame, with parallelRows %s, run %j', async (parallelRows, running) => {
  const page = open(parallelRows);
  page.press('x', 'x', 'y');
  expect([page.calls.length, page.busyRows()]).toEqual([running.length, running]);
  await page.answer(0, undefined);
  expect(page.busyRows()).toEqual(running.slice(1));
});

test.each([
  [() => Promise.reject(new Error('lost')), 'lost'],
  [() => Promise.reject(new MachineOfflineError('m', null)), "Can't reach that computer right now"],
  [
    async () => ({ success: false, error: new MachineOfflineError('m', null).message }),
    "Can't reach that computer right now",
  ],
  [async () => ({ success: false, error: 'refused' }), 'refused'],
  [async () => ({ success: false, message: 'in use' }), 'in use'],
  [async () => ({ ok: false }), 'Unknown error'],
])('failure %# is shown and is not done', async (operation: () => Promise<unknown>, text) => {
  const page = open();
  const onDone = vi.fn();
  const done = await act(() => page.now().run(operation, { onDone, failureTitle: 'Delete failed' }));
  expect([done, onDone.mock.calls, page.now().busy]).toEqual([false, [], false]);
  expect(alert.mock.calls).toEqual([['Delete failed', text]]);
});

test('the words of a screen replace those of a failure, but never stand for a lost answer', async () => {
  const lost = new UnansweredChange('timeout');
  for (const failure of [new Error('EPIPE'), lost]) {
    await runAction(() => Promise.reject(failure), { failureMessage: 'It is still there.' });
  }
  expect(alert.mock.calls.map(([, message]) => message)).toEqual(['It is still there.', lost.message]);
});

test('an edit that resolves with false was refused, and is shown as a failure', async () => {
  expect([await runEdit(async () => true), await runEdit(async () => false)]).toEqual([true, false]);
  expect(alert.mock.calls).toEqual([['Error', 'The computer did not accept it. Try again.']]);
});

test("what follows a success keeps the action busy, and its failure is not shown as the operation's", async () => {
  const page = open();
  let done = Promise.resolve(false);
  await act(async () => {
    done = page
      .now()
      .run(async () => ({ success: true }), { onDone: () => page.call(), failureTitle: 'Delete failed' });
  });
  expect(page.now().busy).toBe(true);
  await page.fail(0, new Error('lost'));
  expect([await done, alert.mock.calls]).toEqual([true, [['Error', 'lost']]]);
});

test("another key has no busy marks, and the old key's failure is still shown", async () => {
  const page = open();
  page.press('x');
  page.render('b');
  expect(page.busyRows()).toEqual([]);
  page.press('x');
  await page.fail(0, new Error('lost'));
  expect([page.busyRows(), alert.mock.calls]).toEqual([['x'], [['Error', 'lost']]]);
});

test('a key that comes back finds its action still running', async () => {
  const page = open();
  page.press('x');
  page.render('b');
  page.render('a');
  page.press('x');
  expect([page.busyRows(), page.calls.length]).toEqual([['x'], 1]);
  await page.answer(0, undefined);
  expect(page.busyRows()).toEqual([]);
});

test('an action with a name is still busy for who has left the page and comes back', async () => {
  const { call, calls, answer } = manualCalls<[], unknown>();
  const visit = () => drawHook(() => useAction({ name: 'pay', key: 'plum' }), { memoised: true });
  const first = visit();
  await act(async () => void first.now().run(call));
  first.unmount();
  const second = visit();
  await act(async () => void second.now().run(call));
  expect([second.now().busy, calls.length]).toEqual([true, 1]);
  await answer(0, undefined);
  expect(second.now().busy).toBe(false);
});
