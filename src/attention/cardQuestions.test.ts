import { expect, test } from 'vitest';
import {
  answeredCount,
  cardAnswerFor,
  nextUnansweredIndex,
  questionFromCard,
  resolveCardQuestion,
  shouldAutoAdvance,
} from './cardQuestions';
import { testCard, wireQuestionCard } from './cards.fixture';
import { expandDecisionPages, reconcileCursor, swipeDelta } from './decisionPages';
import {
  buildAnswers,
  emptyDraft,
  parseUserQuestion,
  toggleOption,
  type UserQuestionDraft,
} from './userQuestion';

const card = testCard(wireQuestionCard({ id: '2' }, { id: '1', multiSelect: true }, { id: 'c' }));
const { questions = [] } = questionFromCard(card) ?? {};
const [single, multi] = questions;
if (!single || !multi) throw new Error('no questions');
const draft = (given: Partial<UserQuestionDraft>) => ({ ...emptyDraft(), ...given });
const drafts = (...given: Partial<UserQuestionDraft>[]) =>
  new Map(questions.flatMap(({ id }, index) => (given[index] ? [[id, draft(given[index])] as const] : [])));

test('a question is read leniently, and is nothing without an item that can be answered', () => {
  const item = { id: 'a', question: 'A?', recommended: 'none', options: [{}, { label: 'X' }] };
  expect(parseUserQuestion({ id: 'q', machineId: '', questions: [item, { id: 'b' }] }, 7)).toMatchObject({
    machineId: null,
    createdAt: 7,
    deadlineAt: Number.MAX_SAFE_INTEGER,
    questions: [{ header: 'a', recommended: 'X', options: [{ label: 'X', description: '' }] }],
  });
  expect(parseUserQuestion({ id: 'q', questions: [{ ...item, options: [{}] }] })).toBeNull();
});

test('a card shows the question that its machine lists now, else the one that it carries', () => {
  const live = parseUserQuestion({ id: 'live', questions: [single] });
  const linked = { ...card, correlationId: 'live' };
  expect(resolveCardQuestion(linked, live ? [live] : [])).toBe(live);
  expect(resolveCardQuestion(linked, [])?.id).toBe('q');
});

test('picks change as radio buttons and check boxes do', () => {
  const typed = draft({ other: 'mine' });
  expect(toggleOption(single, typed, 'A')).toEqual(draft({ selected: ['A'] }));
  expect(toggleOption(single, draft({ selected: ['A'], other: 'mine' }), 'A')).toEqual(typed);
  expect(toggleOption(multi, draft({ selected: ['B'], other: 'mine' }), 'A').selected).toEqual(['B', 'A']);
  expect(toggleOption(multi, draft({ selected: ['B', 'A'] }), 'B').selected).toEqual(['A']);

  expect(shouldAutoAdvance(single, draft({ selected: ['A'] }), draft({ selected: ['B'] }))).toBe(true);
  expect(shouldAutoAdvance(single, draft({ selected: ['A'] }), emptyDraft())).toBe(false);
  expect(shouldAutoAdvance(multi, null, draft({ selected: ['B'] }))).toBe(false);
});

test.each([
  ['nothing to say for one of them', drafts({ selected: ['A'] }, { selected: ['A'] }, { note: 'n' }), null],
  [
    'picks alone',
    drafts({ selected: ['A'] }, { selected: ['B', 'A'] }, { selected: ['B'] }),
    ['2=A', '1=B', '1=A', 'c=B'],
  ],
  [
    'free text, which takes the place of a single choice',
    drafts(
      { selected: ['A'], other: ' x ' },
      { selected: ['A'], other: 'y' },
      { selected: ['B'], note: 'n' },
    ),
    [
      '__question_answers:{"2":{"selected":[],"other":"x","note":""},"1":{"selected":["A"],"other":"y","note":""},' +
        '"c":{"selected":["B"],"other":"","note":"n"}}',
    ],
  ],
])('the answer to a card with %s', (_, given, choiceIds) => {
  expect(cardAnswerFor(questions, given)).toEqual(choiceIds && { choiceIds, note: null });
});

test('a live question gets null for what was left empty', () => {
  const question = questionFromCard(card);
  const given = drafts({ selected: ['A'], other: ' x ' }, { selected: ['A'], other: ' ' }, { note: ' n ' });
  expect(answeredCount(questions, given)).toBe(2);
  expect(question && buildAnswers(question, given)).toEqual({
    2: { selected: [], other: 'x', note: null },
    1: { selected: ['A'], other: null, note: null },
    c: { selected: [], other: null, note: 'n' },
  });
});

test('the next open question is looked for to the end, and then from the start', () => {
  expect(nextUnansweredIndex(questions, drafts({ selected: ['A'] }), 2)).toBe(1);
  expect(nextUnansweredIndex(questions, drafts({ selected: ['A'] }, { other: 'x' }), 2)).toBeNull();
});

test('the pager keeps its page, or else its place', () => {
  const pages = expandDecisionPages([card, testCard({ id: 'c2', kind: 'confirm' })], questionFromCard);
  expect(pages.map(({ key }) => key)).toEqual(['c1#2', 'c1#1', 'c1#c', 'c2']);
  expect(reconcileCursor(pages, 'c2', 0)).toBe(3);
  expect(reconcileCursor(pages.slice(3), 'c1#1', 1)).toBe(0);
  expect(reconcileCursor([], 'c1#1', 1)).toBe(0);
});

test.each([
  [[-60, 30], 1],
  [[-60, 45], 0],
  [[-20, 0, -800], 1],
  [[-20, 0, -400], 0],
  [[-20, 0, 800], 0],
  [[30, 0, 600], -1],
  [[0, 0], 0],
] as const)('a pan of %j turns %i pages', ([x, y, velocity], pages) => {
  expect(swipeDelta(x, y, velocity)).toBe(pages);
});
