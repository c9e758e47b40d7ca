import { expect, test, vi } from 'vitest';
import {
  canStartFresh,
  confirmAndStartFresh,
  isClearCommand,
  routeAfterStartFresh,
  type StartFreshActions,
  type StartFreshTexts,
} from './startFresh';

/**
 * Each text is different, so an assertion on the alert shows which one was picked.
 */
const TEXTS: StartFreshTexts = {
  title: 'title',
  body: 'body',
  confirm: 'start',
  cancel: 'cancel',
  failedTitle: 'failed',
  errorBusy: 'busy',
  errorUnknown: 'unknown',
};

/**
 * Actions passed in take the place of the spies, so only those left at their default can be asked
 * whether they were called.
 */
const run = (actions: Partial<StartFreshActions>) => {
  const all = {
    confirm: vi.fn().mockResolvedValue(true),
    start: vi.fn().mockResolvedValue({ outcome: 'started', sessionId: 'new' }),
    afterStart: vi.fn().mockResolvedValue(undefined),
    alert: vi.fn(),
    ...actions,
  };
  // The flow has begun but `outcome` is still a promise; await it before looking at the spies.
  return { ...all, outcome: confirmAndStartFresh('old', TEXTS, all) };
};

test.each([
  [' /CLEAR\n', true],
  ['/clear all', false],
  ['/clearance', false],
  [undefined, false],
])('%j is the command: %s', (text, isCommand) => {
  expect(isClearCommand(text)).toBe(isCommand);
});

test('it is offered only where the machine is known to do it', () => {
  expect(canStartFresh({ mainThreadId: 'a' }, 'supported')).toBe(true);
  expect(canStartFresh({ mainThreadId: 'a' }, 'unknown')).toBe(false);
  expect(canStartFresh({ mainThreadId: '' }, 'supported')).toBe(false);
});

test('without a yes nothing is started', async () => {
  const { outcome, start } = run({ confirm: async () => false });
  expect(await outcome).toBe('cancelled');
  expect(start).not.toHaveBeenCalled();
});

// An `empty` answer changes the outcome only: `afterStart` still has to run with it.
test.each([
  ['started', 'started'],
  ['empty', 'unchanged'],
])('a conversation that is %s counts as %s once all is done', async (answered, outcome) => {
  const result = { outcome: answered, sessionId: 'new' };
  const flow = run({ start: async () => result });
  expect(await flow.outcome).toBe(outcome);
  expect(flow.afterStart).toHaveBeenCalledWith(result);
});

// The second message contains the code as part of a longer word, which must not count as busy.
test.each([
  ['refused: CONVERSATION_BUSY, wait', 'busy', 'busy'],
  ['CONVERSATION_BUSYNESS', 'failed', 'unknown'],
])('the failure "%s" is shown as %s', async (message, outcome, shown) => {
  const flow = run({ start: () => Promise.reject(new Error(message)) });
  expect(await flow.outcome).toBe(outcome);
  expect(flow.alert).toHaveBeenCalledWith('failed', shown);
  expect(flow.afterStart).not.toHaveBeenCalled();
});

// The rows after the first give null for a thread route, an unchanged conversation and a missing
// new id.
test.each([
  ['/session/old?machineId=m', 'new', '/session/new'],
  ['/wobba/x/thread/old', 'new', null],
  ['/session/old', 'old', null],
  ['/session/old', undefined, null],
])('from %s to the conversation %s leads %s', (path, next, route) => {
  expect(routeAfterStartFresh(path, 'old', next)).toBe(route);
});
