import { expect, test } from 'vitest';
import { noteTime } from '@/utils/otherClocks';
import { testCard } from './cards.fixture';
import { decisionTitleFor } from './cardTitles';
import { CONTINUED_REASON, resolveFetchedDecisionCard } from './decisionCard';
import { mergeDecisionSnapshot, reduceDecisionEvent } from './decisionMerge';
import {
  badgeOf,
  machineBadgeFor,
  resolveInteractionRequestView,
  selectConversationDecisionView,
  selectSessionConfirmCards,
} from './decisionViews';
import { inlineChoiceSummary, inlineSummaryText } from './inlineChoice';

const NOW = 1000;
noteTime('m1', Date.now());

test.each([
  [{}, { kind: 'unknown', status: 'pending', version: 0, deadlineMs: null, options: [], answer: null }],
  [{ producer: 'permission' }, { kind: 'permission' }],
  [
    { kind: 'poll', producer: 'permission', status: 'done', later: 'true' },
    { kind: 'unknown', status: 'invalidated', later: false },
  ],
  [
    { status: 3, options: [{ id: 'a' }, { id: '' }, null], facts: [{}, 1], proposal: 'x' },
    { status: 'pending', options: [{ id: 'a', label: 'a' }], facts: [{ kind: '', label: '' }] },
  ],
  [
    { answer: { answeredBy: 'system', note: CONTINUED_REASON } },
    { endedByContinuation: true, answer: { note: null } },
  ],
  [
    { answer: { answeredBy: 'human', note: CONTINUED_REASON } },
    { endedByContinuation: false, answer: { note: CONTINUED_REASON } },
  ],
])('a card is read leniently: %j', (wire, card) => {
  expect(testCard(wire)).toMatchObject(card);
});

test('a card of another id or machine than was asked for is refused', () => {
  expect(resolveFetchedDecisionCard({ id: 'c2' }, 'm1', 'c1')).toBeNull();
  expect(resolveFetchedDecisionCard({ id: 'c1', sourceMachineId: 'm2' }, 'm1', 'c1')).toBeNull();
  expect(resolveFetchedDecisionCard({ id: 'c1' }, 'm1', 'c1')?.sourceMachineId).toBe('m1');
});

test('a late event never revives a settled card', () => {
  const answered = reduceDecisionEvent([], 'answered', testCard({ version: 5 }), 'm1');
  expect(answered[0]?.status).toBe('answered');
  for (const version of [4, 5]) {
    expect(reduceDecisionEvent(answered, 'created', testCard({ version }), 'm1')).toBe(answered);
  }
});

test("no machine changes another one's card", () => {
  const cards = [testCard({ title: 'Pay?' })];
  const forged = testCard({ title: 'Say hello?', version: 9, sourceMachineId: 'm2' });
  expect(reduceDecisionEvent(cards, 'updated', forged, 'm2')).toBe(cards);
  expect(mergeDecisionSnapshot(cards, [forged], 'm2', cards)).toEqual(cards);
});

test("a machine's list drops only its own live cards that it no longer has", () => {
  const before = [
    testCard({ id: 'foreign', sourceMachineId: 'm2' }),
    testCard({ id: 'retired', status: 'answered' }),
    testCard({ id: 'gone' }),
  ];
  const settled = testCard({ id: 'settled', status: 'answered', sourceMachineId: null });
  const meanwhile = [testCard({ id: 'new' }), settled];
  const merged = mergeDecisionSnapshot(
    [...before, ...meanwhile],
    [testCard({ id: 'settled' })],
    'm1',
    before,
  );
  expect(merged.map(({ id, status, sourceMachineId }) => `${id} ${status} ${sourceMachineId}`)).toEqual([
    'settled answered m1',
    'foreign pending m2',
    'retired answered m1',
    'new pending m1',
  ]);
});

test('a view has what waits oldest first, and what is done newest first', () => {
  const cards = [
    testCard({ id: 'b', createdAtMs: 2 }),
    testCard({ id: 'a', createdAtMs: 2 }),
    testCard({ id: 'parked', parked: true }),
    testCard({ id: 'shelved', later: true, status: 'expired', createdAtMs: 1 }),
    testCard({ id: 'due', blocking: true, deadlineMs: 10 }),
    testCard({ id: 'done', status: 'answered', createdAtMs: 1 }),
    testCard({ id: 'ended', status: 'expired', createdAtMs: 2, sessionId: 'earlier' }),
    testCard({ id: 'elsewhere', sourceMachineId: 'm2', wobbaId: 's1', sessionId: 'x' }),
    testCard({ id: 'other', sessionId: 'x' }),
    testCard({ id: 'tip', kind: 'suggestion' }),
  ];
  const view = (machineId?: string | null) => {
    const lists = selectConversationDecisionView(cards, 's1', machineId, NOW, ['earlier']);
    return [lists.active, lists.later, lists.retired].map((list) => list.map(({ id }) => id).join());
  };
  expect(view('m1')).toEqual(['a,b', 'parked,shelved', 'ended,done']);
  expect(view()[0]).toBe('elsewhere,a,b');
  expect(view(null)).toEqual(['', '', '']);
});

test('a conversation waits for the confirmations that can still be given on its machine', () => {
  const confirm = (id: string, wire: object) => testCard({ id, kind: 'confirm', ...wire });
  const cards = [
    confirm('second', { createdAtMs: 2 }),
    confirm('first', { createdAtMs: 1 }),
    confirm('due', { blocking: true, deadlineMs: 10 }),
    confirm('done', { status: 'answered' }),
    confirm('elsewhere', { sourceMachineId: 'm2' }),
    confirm('other', { sessionId: 'x' }),
    testCard({ kind: 'question' }),
  ];
  expect(selectSessionConfirmCards(cards, 's1', 'm1', NOW).map(({ id }) => id)).toEqual(['first', 'second']);
  expect(selectSessionConfirmCards(cards, 's1', null, NOW)).toEqual([]);
});

const card = testCard();
const answered = testCard({ status: 'answered' });
const homeless = testCard({ sessionId: '' });
const lost = new Error('off');
const read = (given: object) => ({ matchedKey: true, card: null, error: null, ...given });

test.each([
  ['a failed load', { storeCard: card, storeError: lost, lookup: null }, { kind: 'error', error: lost }],
  ['a settled card', { storeCard: answered, lookup: null }, { kind: 'terminal', fromStore: true }],
  ['a waiting card', { storeCard: card, lookup: null }, { kind: 'ready', card }],
  ['nothing yet', { lookup: null }, { kind: 'loading' }],
  ['the answer to an earlier request', { lookup: read({ matchedKey: false, card }) }, { kind: 'loading' }],
  ['a card read by itself', { lookup: read({ card }) }, { kind: 'ready' }],
  ['a settled one', { lookup: read({ card: answered }) }, { kind: 'terminal', fromStore: false }],
  ['a failure', { lookup: read({ error: lost }) }, { kind: 'retryable', error: lost }],
  ['no such card', { lookup: read({}) }, { kind: 'missing' }],
  ['a card without a conversation', { storeCard: homeless, lookup: null }, { kind: 'missing' }],
])('the page of a request that has %s', (_, given, shown) => {
  expect(resolveInteractionRequestView(given)).toMatchObject(shown);
});

test('the badge counts what waits, in earlier conversations too, and rings only for what is not shelved', () => {
  const shelved = testCard({ status: 'expired', later: true, sessionId: 'earlier' });
  const ignored = [testCard({ blocking: true, deadlineMs: 10 }), testCard({ kind: 'suggestion' })];
  const badge = (...cards: (typeof shelved)[]) =>
    badgeOf(selectConversationDecisionView(cards, 's1', undefined, NOW, ['earlier']), 0, true);
  expect(badge(shelved, ...ignored)).toEqual({ count: 1, tone: 'later', ring: false });
  expect(badge(shelved, testCard())).toEqual({ count: 2, tone: 'active', ring: true });

  const machineBadge = (...cards: (typeof shelved)[]) => machineBadgeFor(cards, ['m1'], NOW);
  expect(machineBadge(shelved, ...ignored)).toEqual({ count: 1, urgent: false });
  expect(machineBadge(shelved, testCard(), testCard({ sourceMachineId: 'm2' }))).toEqual({
    count: 2,
    urgent: true,
  });
});

test.each([
  ['Bash', { command: 'rm -rf ~/old_*\n `date`' }, 'Run a command：rm -rf ~/old_* `date`'],
  ['Write', { file_path: 'app/__init__.py' }, 'Write a file：__init__.py'],
  ['fetch', { url: 'https://a.test/~me/b_c' }, 'Open a web page：https://a.test/~me/b_c'],
  ['dispatch_task', { task: '**Water** the beans' }, 'Start a thread：Water the beans'],
  ['Read', { file_path: '/a/b/c.txt' }, 'Read a file：c.txt'],
  ['mcp__x', { path: 'y' }, 'Use an external tool'],
  ['constructor', { path: 'x'.repeat(50) }, `Perform an action：${'x'.repeat(36)}…`],
])('the title of a permission for %s', (tool, input, title) => {
  const card = testCard({ kind: 'permission', facts: [{ kind: 'permission', value: { tool, input } }] });
  expect(decisionTitleFor(card)).toBe(title);
});

test.each([
  [['a=x=1', 'b=y'], null, 'Picked: x=1, y'],
  [['__question_answers:{"a":{"selected":["A"]},"b":{"other":" mine "},"c":3}'], null, 'Picked: A, mine'],
  [['dismiss'], ' later ', 'Replied: later'],
  [['dismiss'], null, 'Dismissed'],
])('the summary of the answer %j', (choiceIds, note, text) => {
  const summary = inlineChoiceSummary(testCard({ status: 'answered', answer: { choiceIds, note } }), 0);
  expect(summary && inlineSummaryText(summary)).toBe(text);
});
