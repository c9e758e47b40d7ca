/** The pages of the card pager: one for a card, or one for each question of a card. */
import type { DecisionCard } from './decisionCard';
import type { UserQuestion } from './userQuestion';

export type DecisionPage = {
  key: string;
  card: DecisionCard;
  /** Null for a card that is shown on a single page. */
  questionIndex: number | null;
  questionCount: number;
};

type Pages = readonly DecisionPage[];

/** How far a finger must go, in points; a quick flick needs less. */
const SWIPE_DISTANCE = 48;
const FLICK_DISTANCE = 16;
const FLICK_POINTS_PER_SECOND = 500;
/** Least ratio of horizontal to vertical movement in a swipe. */
const SIDEWAYS_RATIO = 1.5;

/** @param resolve the questions of a question card */
export function expandDecisionPages(
  cards: readonly DecisionCard[],
  resolve: (card: DecisionCard) => Pick<UserQuestion, 'questions'> | null,
): DecisionPage[] {
  return cards.flatMap((card): DecisionPage[] => {
    const questions = (card.kind === 'question' && resolve(card)?.questions) || [];
    if (questions.length === 0) return [{ key: card.id, card, questionIndex: null, questionCount: 1 }];
    return questions.map(({ id }, questionIndex) => ({
      key: `${card.id}#${id}`,
      card,
      questionIndex,
      questionCount: questions.length,
    }));
  });
}

/** Where the pager stands after its pages changed. When its page is gone, the one that slid into its place is shown. */
export function reconcileCursor(pages: Pages, key: string | null, index: number): number {
  const kept = key === null ? -1 : pages.findIndex((page) => page.key === key);
  return kept >= 0 ? kept : Math.max(0, Math.min(Math.floor(index), pages.length - 1));
}

/** -1 when there is no such page. */
export function pageIndexFor(pages: Pages, cardId: string, questionIndex: number | null): number {
  return pages.findIndex((page) => page.card.id === cardId && page.questionIndex === questionIndex);
}

/** How many pages a finished pan turns: to the left is on, to the right is back. */
export function swipeDelta(translationX: number, translationY: number, velocityX = 0): -1 | 0 | 1 {
  const distance = Math.abs(translationX);
  if (distance < SIDEWAYS_RATIO * Math.abs(translationY)) return 0;
  const direction = Math.sign(translationX);
  const isFlick = distance > FLICK_DISTANCE && velocityX * direction > FLICK_POINTS_PER_SECOND;
  if (distance < SWIPE_DISTANCE && !isFlick) return 0;
  return direction < 0 ? 1 : -1;
}
