/*
 * Runs the question operations against the real store, with the remote call mocked, and reads most
 * outcomes back as the ids that are still open. Each test starts with one open question, `q` of
 * machine `m1`, and a remote call that succeeds, then changes the call's answer or feeds events to
 * the store. Timing decides most results: whether a question leaves, stays or returns depends on
 * which came first, its end, an event or the request for a list.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { rpcCall } from '@/rpc/client';
import { machineRow } from '@/sync/personas/personas.fixture';
import { storage } from '@/sync/store/storage';
import { log } from '@/utils/debugLog';
import { noteTime } from '@/utils/otherClocks';
import { parseUserQuestion } from './userQuestion';
import { answerUserQuestion, dismissUserQuestion, refreshUserQuestions } from './userQuestionOperations';
import { userQuestionStore } from './userQuestionStore';

vi.mock('@/rpc/client', () => ({ rpcCall: vi.fn() }));

const items = [{ id: 'a', question: 'A?', options: [{ label: 'X' }] }];
const question = parseUserQuestion({ id: 'q', machineId: 'm1', sessionId: 's1', questions: items });
if (!question) throw new Error('not a question');

noteTime('m1', Date.now());

const ids = () => userQuestionStore.getState().questions.map(({ id }) => id);
const refuse = { success: false, error: 'busy' };

beforeEach(() => {
  vi.mocked(rpcCall).mockReset().mockResolvedValue({ success: true });
  // `true` replaces the state instead of merging, so `ended` and `claims` of the previous test go
  // too; the initial state brings the methods back.
  userQuestionStore.setState({ ...userQuestionStore.getInitialState(), questions: [question] }, true);
  log.clear();
});

test('a question returns when dismissing it fails, and the caller gets the error', async () => {
  vi.mocked(rpcCall).mockResolvedValue(refuse);
  const dismissed = dismissUserQuestion(question, 'replied in chat', 'neither');
  // `forget` runs before the first await, so the question is gone while the request is still under
  // way.
  expect(ids()).toEqual([]);
  await expect(dismissed).rejects.toThrow('busy');
  expect(ids()).toEqual(['q']);
  expect(rpcCall).toHaveBeenCalledWith(
    'user-question-dismiss',
    { questionId: 'q', reason: 'replied in chat', reply: 'neither' },
    { machineId: 'm1' },
  );

  // A question that has ended elsewhere doesn't return.
  vi.mocked(rpcCall).mockResolvedValueOnce({ success: false, error: 'question not found' });
  await expect(dismissUserQuestion(question)).rejects.toThrow('not found');
  expect(ids()).toEqual([]);

  // Nor does one whose machine has dismissed it, though its answer was lost.
  userQuestionStore.getState().putBack(question);
  // The timeout puts `q` back, then the refresh has it in its snapshot but not in the list, and
  // drops it. The dismissal doesn't await that refresh, hence `waitFor` below.
  vi.mocked(rpcCall).mockImplementation(async (method) => {
    if (method === 'user-question-list') return { questions: [] };
    throw new Error('operation has timed out');
  });
  await expect(dismissUserQuestion(question)).rejects.toThrow('timed out');
  await vi.waitFor(() => expect(ids()).toEqual([]));
});

test('an ended question stays away, whatever the order in which events and lists arrive', async () => {
  const { applyEvent } = userQuestionStore.getState();
  const late = { ...question, id: 'late' };
  applyEvent('answered', late);
  applyEvent('created', late);
  expect(ids()).toEqual(['q']);

  let list = (_answer: object) => {};
  vi.mocked(rpcCall).mockReturnValueOnce(new Promise((resolve) => (list = resolve)));
  // The snapshot is taken during this call, with `q` open and not ended. The answer that follows
  // is therefore newer than the list, so `q` is filtered out of it; `new` is in neither the
  // snapshot nor the list and stays.
  const refreshed = refreshUserQuestions();
  applyEvent('answered', question);
  applyEvent('created', { ...question, id: 'new' });
  list({ questions: [question] });
  await refreshed;
  expect(ids()).toEqual(['new']);

  // A later list of the machine overrides that.
  vi.mocked(rpcCall).mockResolvedValueOnce({ questions: [question] });
  // This snapshot already has `q` among the ended, so the list is believed. `new` was open in it
  // but isn't listed, and goes.
  await refreshUserQuestions();
  expect(ids()).toEqual(['q']);
});

test('a question that could not be answered stays', async () => {
  vi.mocked(rpcCall).mockResolvedValueOnce(refuse);
  await expect(answerUserQuestion(question, new Map())).rejects.toThrow('busy');
  expect(ids()).toEqual(['q']);
  await answerUserQuestion(question, new Map());
  expect(ids()).toEqual([]);
});

// A null answer counts as an empty list and clears `q`, whereas `questions: 'none'` throws before
// the store is touched. A missing method changes nothing either, but isn't logged. In the first
// case `q` goes because its deadline of 1 is far below `Date.now()`.
test.each([
  [
    'a list without what has expired',
    {
      success: true,
      data: {
        questions: [
          { ...question, id: 'new' },
          { ...question, deadlineAt: 1 },
        ],
      },
    },
    ['new'],
    0,
  ],
  ['nothing', null, [], 0],
  ['no list', { questions: 'none' }, ['q'], 1],
  ['that it has no questions', { success: false, error: 'unknown method' }, ['q'], 0],
  ['a failure', refuse, ['q'], 1],
])('after a machine has answered with %s', async (_, answer, left, logged) => {
  vi.mocked(rpcCall).mockResolvedValue(answer);
  await refreshUserQuestions();
  expect(ids()).toEqual(left);
  expect(log.getCount()).toBe(logged);
});

test('every machine is queried, and the questions of the others stay', async () => {
  storage.getState().applyMachines([machineRow('m1'), machineRow('m2')]);
  userQuestionStore.getState().setRouting({
    listTarget: { machineId: 'm2' },
    localMachineId: null,
    hasLocalIpc: false,
  });
  const unnamed = { ...question, id: 'new', machineId: undefined };
  vi.mocked(rpcCall).mockImplementation(async (_method, _params, target) =>
    typeof target === 'object' && target.machineId === 'm2' ? { questions: [unnamed] } : refuse,
  );
  // `m1` refuses, so its question is left alone; the list of `m2` is put after the questions of
  // other machines.
  await refreshUserQuestions();
  expect(ids()).toEqual(['q', 'new']);
  // The answer goes to the machine that asked.
  expect(userQuestionStore.getState().questions[1]?.machineId).toBe('m2');
});

test('events change the list, and only questions that no view shows need a notice', () => {
  const { applyEvent, claim, release, prune } = userQuestionStore.getState();
  const before = userQuestionStore.getState().questions;
  applyEvent('created', question);
  applyEvent('held', { ...question, id: 'other' });
  prune(0);
  // The same array, not just an equal one: a repeated `created`, a hold on an unknown question and
  // a prune without expired ones must not wake subscribers.
  expect(userQuestionStore.getState().questions).toBe(before);
  applyEvent('held', { ...question, questions: [], deadlineAt: 9 });
  expect(userQuestionStore.getState().questions).toEqual([{ ...question, deadlineAt: 9, held: true }]);
  prune(999);
  expect(ids()).toEqual([]);

  claim('s1');
  claim('s1');
  release('s1');
  // Several views can show one session, so claims are counted: 1 + 1 - 1 = 1. At 0 the entry is
  // removed.
  expect(userQuestionStore.getState().claims.get('s1')).toBe(1);
  release('s1');
  expect(userQuestionStore.getState().claims.size).toBe(0);
});
