/** The questions of a card, and how their answers travel as one answer to the card. */
import { asJsonObject } from '@/utils/json';
import { type CardAnswer, cardFact, type DecisionCard } from './decisionCard';
import {
  isDraftAnswered,
  parseUserQuestion,
  settleDraft,
  type UserQuestion,
  type UserQuestionDraft,
  type UserQuestionDrafts,
  type UserQuestionItem,
} from './userQuestion';

/** Prefix of the single choice id that carries all answers of a card as JSON, used when any of them has free text. */
export const QUESTION_ANSWERS_PREFIX = '__question_answers:';

type Questions = readonly UserQuestionItem[];

/** The questions that a card carries; null for a card of another kind, or when none of them can be read. */
export function questionFromCard(card: DecisionCard): UserQuestion | null {
  if (card.kind !== 'question') return null;
  const { questionId, questions } = asJsonObject(cardFact(card, 'question'));
  const id = (typeof questionId === 'string' && questionId) || card.correlationId;
  if (!id) return null;
  return parseUserQuestion({
    id,
    machineId: card.sourceMachineId,
    sessionId: card.sessionId,
    questions,
    createdAt: card.createdAtMs,
    deadlineAt: card.deadlineMs,
  });
}

/** The card's question as its machine lists it now, or else as the card carries it. */
export function resolveCardQuestion(
  card: DecisionCard,
  liveQuestions: readonly UserQuestion[],
): UserQuestion | null {
  if (card.kind !== 'question') return null;
  const live = card.correlationId ? liveQuestions.find(({ id }) => id === card.correlationId) : null;
  return live ?? questionFromCard(card);
}

export function answeredCount(questions: Questions, drafts: UserQuestionDrafts): number {
  return questions.filter(({ id }) => isDraftAnswered(drafts.get(id))).length;
}

export function allAnswered(questions: Questions, drafts: UserQuestionDrafts): boolean {
  return questions.length > 0 && answeredCount(questions, drafts) === questions.length;
}

/** Searches after the current question, then from the first. Null when every other one is answered. */
export function nextUnansweredIndex(
  questions: Questions,
  drafts: UserQuestionDrafts,
  current: number,
): number | null {
  const open = questions.flatMap(({ id }, index) =>
    index === current || isDraftAnswered(drafts.get(id)) ? [] : index,
  );
  return open.find((index) => index > current) ?? open[0] ?? null;
}

/** Whether the form moves on to the next question after a tap: only for a new choice in a single-choice question. */
export function shouldAutoAdvance(
  { multiSelect }: UserQuestionItem,
  before: UserQuestionDraft | null | undefined,
  after: UserQuestionDraft,
): boolean {
  const [picked] = after.selected;
  return !multiSelect && picked !== undefined && picked !== before?.selected[0];
}

/** Null until every question is answered. */
export function cardAnswerFor(questions: Questions, drafts: UserQuestionDrafts): CardAnswer | null {
  if (!allAnswered(questions, drafts)) return null;
  const answers = questions.map((item) => ({ id: item.id, ...settleDraft(item, drafts.get(item.id)) }));
  if (answers.every(({ other, note }) => !other && !note)) {
    const choiceIds = answers.flatMap(({ id, selected }) => selected.map((label) => `${id}=${label}`));
    return { choiceIds, note: null };
  }
  // Written by hand: an object would put questions with numbers for ids out of order.
  const members = answers.map(({ id, ...answer }) => `${JSON.stringify(id)}:${JSON.stringify(answer)}`);
  return { choiceIds: [`${QUESTION_ANSWERS_PREFIX}{${members.join(',')}}`], note: null };
}
