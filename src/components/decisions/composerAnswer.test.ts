/*
 * Runs typed words from the composer's quote to the call that leaves the app, against the real
 * stores with only the remote call and the tracking replaced. A test puts a card or live request
 * in its store, quotes it for conversation s1 and releases the text. The result tells whether the
 * words were used up (true) or should go out as a message (false), and the stores show what stays
 * quoted, failed or settled.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { retryCardReply } from '@/attention/cardReplies';
import { testCard, wireQuestionCard } from '@/attention/cards.fixture';
import type { DecisionCard } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { parseSecretPrompt } from '@/attention/secretPrompt';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { parseUserQuestion } from '@/attention/userQuestion';
import { userQuestionStore } from '@/attention/userQuestionStore';
import { defaultKeyValueStore } from '@/platform/keyValueStore';
import { rpcCall } from '@/rpc/client';
import { apiSocket } from '@/sync/apiSocket';
import type { AgentState } from '@/sync/session/agentState';
import {
  loadAnswering,
  loadBegunAnswers,
  saveAnswering,
  saveBegunAnswers,
} from '@/sync/settings/persistence';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { isJsonObject } from '@/utils/json';
import { noteTime } from '@/utils/otherClocks';
import { refusalError, UnansweredChange } from '@/utils/rpcError';
import { answeringViewFor } from './answeringView';
import { releaseComposerBlockers } from './composerAnswer';
import { quoteCard, quoteLiveRequest, useInlineChoiceComposerStore } from './inlineChoiceComposerStore';

// The rest of the module stays real; only the call itself is replaced.
vi.mock('@/rpc/client', async (original) => ({ ...(await original<object>()), rpcCall: vi.fn() }));
// The tracked step still has to run, as its result is what the caller gets.
vi.mock('@/track/tracking', () => ({ trackStep: (_name: string, step: () => unknown) => step() }));

const composer = useInlineChoiceComposerStore.getState;
const hold = (card: DecisionCard) => useDecisionDockStore.setState({ cards: [card] });
const reply = () => storage.getState().sessionSubmissions.get('s1')?.[0];

/**
 * Quotes one question of card c1 and sends the text at once, as a user would who picks it and
 * types.
 */
function type(questionId: string, text: string) {
  composer().startAnswering('s1', { cardId: 'c1', questionId });
  return releaseComposerBlockers('s1', text);
}

beforeEach(() => {
  // The reset also drops one-time results that an earlier test left unused. After it, every call
  // succeeds unless a test says otherwise.
  vi.mocked(rpcCall).mockReset().mockResolvedValue({ id: 'c1', version: 2, status: 'answered' });
  useInlineChoiceComposerStore.setState(useInlineChoiceComposerStore.getInitialState());
});

test('two typed answers go out as one; only a multiple choice keeps its picks beside the text', async () => {
  // The ids are out of numeric order on purpose of the check below: a plain object would list key
  // 1 before key 2 when turned into JSON, but the expected text keeps the order of the questions.
  hold(testCard(wireQuestionCard({ id: '2' }, { id: '1', multiSelect: true })));
  expect(await type('2', ' first ')).toBe(true);
  // Question 1 is still open, so the plan has no payload: the text is kept as a draft, the quote
  // ends and nothing is sent.
  expect(composer().answering.size).toBe(0);
  expect(rpcCall).not.toHaveBeenCalled();

  const picked = { selected: ['A'], otherOpen: false, other: '' };
  // Copying the card's drafts keeps the answer to question 2, without which the second text
  // couldn't complete the card.
  composer().setDrafts('c1', new Map(composer().drafts.get('c1')).set('1', picked));
  expect(await type('1', 'second')).toBe(true);
  const answers =
    '{"2":{"selected":[],"other":"first","note":""},"1":{"selected":["A"],"other":"second","note":""}}';
  expect(rpcCall).toHaveBeenCalledExactlyOnceWith(
    'card-answer',
    { cardId: 'c1', choiceIds: [`__question_answers:${answers}`], note: null, actor: 'human' },
    { machineId: 'm1' },
  );
  expect(useDecisionDockStore.getState().cards[0]?.status).toBe('answered');
});

test('after the deadline the text is an ordinary message', async () => {
  noteTime('m1', Date.now());
  // A deadline one millisecond after the epoch is long past, so there is no view for the card. The
  // quote is dropped and the text is handed back.
  hold(testCard({ ...wireQuestionCard({ id: 'a' }), blocking: true, deadlineMs: 1 }));
  expect(await type('a', 'too late')).toBe(false);
  expect(composer().answering.size).toBe(0);
});

test('what is being answered in another tab stays stored', () => {
  // Reads the ids from storage and not from the composer's memory, which never learns of s2 and
  // c2.
  const stored = () => [Object.keys(loadAnswering(isJsonObject)), [...loadBegunAnswers('inline').keys()]];
  defaultKeyValueStore.clearAll();
  // Written straight to storage, as another tab would. Saving s1 and c1 must add to these entries;
  // writing out the whole memory instead would erase them.
  saveAnswering('s2', { cardId: 'c2' });
  saveBegunAnswers('inline', 'c2', new Map());
  quoteCard('s1', 'c1');
  composer().setDrafts('c1', new Map());
  expect(stored()).toEqual([
    ['s2', 's1'],
    ['c2', 'c1'],
  ]);
  composer().stopAnswering('s1');
  expect(stored()[0]).toEqual(['s2']);
});

test('a refusal that fails keeps its words in the conversation until another try lands', async () => {
  hold(testCard({ kind: 'permission' }));
  // Only the first call fails. The retry meets the successful result set before each test.
  vi.mocked(rpcCall).mockRejectedValueOnce(new Error('offline'));
  quoteCard('s1', 'c1');
  // True although sending failed: the words were taken as the answer, and the failure is kept with
  // the reply.
  expect(await releaseComposerBlockers('s1', 'not there')).toBe(true);
  expect(reply()).toMatchObject({
    state: 'failed',
    failureReason: 'offline',
    payload: { text: 'not there' },
  });

  expect(await retryCardReply('c1')).toBe(true);
  expect(vi.mocked(rpcCall).mock.lastCall?.[1]).toMatchObject({ choiceIds: ['deny'], note: 'not there' });
  expect(reply()?.state).toBe('forgotten');
  // Once the reply has landed there is nothing left to try again.
  expect(await retryCardReply('c1')).toBe(false);
});

test('words that decline a live request stay in the composer until the agent has them', async () => {
  // The look-up after a lost answer may wait on timers, which decline() runs out at once.
  vi.useFakeTimers();
  const deny = vi.spyOn(apiSocket, 'sessionRPC');
  const request = { tool: 'Bash', createdAt: 1 };
  const denied = { ...request, completedAt: 2, status: 'denied' as const };
  // The version rises with each state, from 1 to 2, so that the later one counts as newer.
  const applyState = (agentState: AgentState, agentStateVersion: number) =>
    storage.getState().applySessions([sessionRow({ id: 's1', agentState, agentStateVersion })]);
  applyState({ requests: { p1: request } }, 1);
  const decline = async () => {
    // The catch is attached before the timers run, so a rejection in the meantime is already
    // handled. It turns the error into its message, which the test can compare with true or false.
    const outcome = releaseComposerBlockers('s1', 'never')?.catch((error: Error) => error.message);
    await vi.runAllTimersAsync();
    return outcome;
  };

  quoteLiveRequest('s1', 'permission', 'p1', 'rm todo.md');
  deny.mockRejectedValueOnce(refusalError('Socket not connected'));
  expect(await decline()).toBe('Socket not connected');
  // The quote survives with a reason, so the next decline() needs no new quote.
  expect(composer().answering.get('s1')).toMatchObject({ cardId: 'p1', failure: expect.any(String) });

  // The agent has got them, and only its answer was lost.
  deny.mockImplementationOnce(async () => {
    // The session now lists p1 as denied, which the look-up takes as proof that the words arrived,
    // despite the error that follows.
    applyState({ requests: {}, completedRequests: { p1: denied } }, 2);
    throw new UnansweredChange('operation has timed out');
  });
  expect(await decline()).toBe(true);
  expect(composer().answering.size).toBe(0);

  quoteLiveRequest('s1', 'permission', 'p1', 'rm todo.md');
  // p1 is no longer pending, so nothing is denied and the words are left for an ordinary message.
  expect(await decline()).toBe(false);
  vi.useRealTimers();
});

test.each(['question', 'secret'] as const)(
  'words that decline a %s count as taken once its machine no longer lists it',
  async (kind) => {
    const place = { id: 'r1', sessionId: 's1', machineId: 'm1' };
    const questions = [{ id: 'a', question: 'Which bed?', options: [{ label: 'North' }] }];
    // Both kinds are created under the same id, so the quoted kind alone decides which store is
    // searched.
    userQuestionStore.getState().applyEvent('created', parseUserQuestion({ ...place, questions }));
    secretPromptStore.getState().applyEvent('created', parseSecretPrompt({ ...place, label: 'PIN' }));
    vi.mocked(rpcCall).mockImplementation(async (method) => {
      // One reply serves both list calls. The empty lists remove r1, and the look-up then counts
      // the failed decline as taken.
      if (method.endsWith('-list')) return { questions: [], prompts: [] };
      throw new UnansweredChange('operation has timed out');
    });
    quoteLiveRequest('s1', kind, 'r1', 'Which?');
    expect(await releaseComposerBlockers('s1', 'neither')).toBe(true);
    expect(composer().answering.size).toBe(0);
  },
);

// For the file sink the prompt is p1, the card's correlation id, and carries the words. For the
// vault it is the card's own id, c1: the decline goes without words and the result is false, so
// they follow as a message.
test.each([
  ['file', 'p1', 'use the old one', true],
  ['vault', 'c1', undefined, false],
])('words for a secret that goes to %s decline it', async (sink, promptId, words, isAnswer) => {
  const facts = [{ kind: 'secret', label: '', value: { sink } }];
  hold(testCard({ kind: 'secret', correlationId: 'p1', facts }));
  quoteCard('s1', 'c1');
  expect(await releaseComposerBlockers('s1', 'use the old one')).toBe(isAnswer);
  const [method, params] = vi.mocked(rpcCall).mock.lastCall ?? [];
  // With no words expected, the spread adds nothing, so the parameters must have no reply.
  expect([method, params]).toEqual([
    'secret-prompt-cancel',
    { promptId, machineId: 'm1', sessionId: 's1', ...(words && { reply: words }) },
  ]);
});

test.each([
  ['confirm', 'declines'],
  ['secret', 'declinesSecret'],
] as const)('words typed for a whole card of the kind %s are told as what they do', (kind, meaning) => {
  expect(answeringViewFor({ cardId: 'c1' }, [testCard({ kind })], 0)?.meaning).toBe(meaning);
});

test('a live request is shown only while the session has it', () => {
  const target = { cardId: 'p1', live: 'permission', label: ' ' } as const;
  // The question list holds p1 both times. With permission p2 the view must still be null, which
  // shows that an id counts only under its own kind.
  const live = (permission: string) => ({ permission, questions: ['p1'], secrets: [] });
  // The label is blank, so the id p1 stands in as the question.
  expect(answeringViewFor(target, [], 0, live('p1'))?.question).toBe('p1');
  expect(answeringViewFor(target, [], 0, live('p2'))).toBeNull();
});
