import { isJsonObject } from '@/utils/json';
import { cardFact, type DecisionCard } from './decisionCard';
import { parseUserQuestionItems, type UserQuestionItem } from './userQuestion';

/** Begins the one choice id that carries all answers of a card as JSON, when any of them has free text. */
export const QUESTION_ANSWERS_PREFIX = '__question_answers:';

/** The questions that a card carries; null for a card of another kind, or when none of them can be read. */
export function questionFromCard(card: DecisionCard): { id: string; questions: UserQuestionItem[] } | null {
  const fact = card.kind === 'question' ? cardFact(card, 'question') : null;
  if (!isJsonObject(fact)) return null;
  const id = (typeof fact.questionId === 'string' && fact.questionId) || card.correlationId;
  const questions = parseUserQuestionItems(fact.questions);
  return id && questions.length > 0 ? { id, questions } : null;
}
