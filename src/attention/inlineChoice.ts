/** The rules of a question card that is answered right in the transcript. */
import { z } from 'zod';
import { t } from '@/text';
import { isJsonObject, parseJson } from '@/utils/json';
import { listOf } from '@/utils/lenient';
import { CARD_KINDS } from './cardKinds';
import { cardAnswerFor, QUESTION_ANSWERS_PREFIX } from './cardQuestions';
import { type CardAnswer, type DecisionCard, isEffectivelyExpired } from './decisionCard';
import type { UserQuestionDraft, UserQuestionItem } from './userQuestion';

export type InlineChoiceDraft = {
  /** Labels, in the order they were picked. */
  selected: readonly string[];
  /** The free answer counts only while it is open. */
  otherOpen: boolean;
  other: string;
};

/** By question id. */
export type InlineChoiceDrafts = ReadonlyMap<string, InlineChoiceDraft>;

export type InlineChoiceSummary = {
  state: 'answered' | 'replied' | 'dismissed' | 'expired' | 'invalidated' | 'withdrawn';
  /** What each question got: two questions may well have an option of the same label. */
  picks: readonly { id: string; selected: readonly string[]; other: string }[];
  /** The free answers, or the reply. */
  text: string | null;
};

type Questions = readonly UserQuestionItem[];

const EncodedAnswerSchema = z.object({
  selected: listOf(z.string().min(1)),
  other: z.string().trim().catch(''),
});

/** The questions of a persona's other threads go to its list of waiting cards instead. */
export function isInlineChoiceFor(card: DecisionCard, sessionId?: string | null): boolean {
  if (card.kind !== 'question' || !card.sessionId) return false;
  return (
    (card.wobbaId ?? card.sessionId) === card.sessionId && (sessionId ?? card.sessionId) === card.sessionId
  );
}

export function emptyInlineDraft(): InlineChoiceDraft {
  return { selected: [], otherOpen: false, other: '' };
}

export function toggleInlineOption(
  question: UserQuestionItem,
  draft: InlineChoiceDraft,
  label: string,
): InlineChoiceDraft {
  const wasSelected = draft.selected.includes(label);
  if (!question.multiSelect) return { ...emptyInlineDraft(), selected: wasSelected ? [] : [label] };
  const others = draft.selected.filter((other) => other !== label);
  return { ...draft, selected: wasSelected ? others : [...others, label] };
}

export function toggleInlineOther(question: UserQuestionItem, draft: InlineChoiceDraft): InlineChoiceDraft {
  if (draft.otherOpen) return { ...draft, otherOpen: false, other: '' };
  return { ...draft, otherOpen: true, selected: question.multiSelect ? draft.selected : [] };
}

export function submitsOnTap(questions: Questions): boolean {
  return questions.length === 1 && questions.every(({ multiSelect }) => !multiSelect);
}

/** Null until every question is answered. */
export function inlineAnswerFor(questions: Questions, drafts: InlineChoiceDrafts): CardAnswer | null {
  return cardAnswerFor(questions, new Map([...drafts].map(([id, draft]) => [id, answerOf(draft)])));
}

function answerOf({ selected, otherOpen, other }: InlineChoiceDraft): UserQuestionDraft {
  return { selected, other: otherOpen ? other : '', note: '' };
}

/** Null while the card is open. */
export function inlineChoiceSummary(card: DecisionCard, now: number): InlineChoiceSummary | null {
  if (isEffectivelyExpired(card, now)) return { state: 'expired', picks: [], text: null };
  if (card.status === 'pending') return null;
  if (card.status !== 'answered') return { state: card.status, picks: [], text: null };

  const choiceIds = card.answer?.choiceIds ?? [];
  if (choiceIds.includes(CARD_KINDS.question.refusal)) {
    const text = card.answer?.note?.trim() || null;
    return { state: text ? 'replied' : 'dismissed', picks: [], text };
  }
  const picks = readEncodedAnswers(choiceIds) ?? readPlainAnswers(choiceIds);
  const texts = picks.map(({ other }) => other).filter(Boolean);
  return { state: 'answered', picks, text: texts.join(' / ') || null };
}

export function inlineSummaryText({ state, picks, text }: InlineChoiceSummary): string {
  const labels = picks.flatMap(({ selected }) => selected);
  switch (state) {
    case 'answered':
      if (text && labels.length === 0) return t('i18nWobba.inlineChoiceReplied', { text });
      return t('i18nWobba.inlineChoicePicked', { labels: text ? [...labels, text] : labels });
    case 'replied':
      return text ? t('i18nWobba.inlineChoiceReplied', { text }) : t('i18nWobba.inlineChoiceRepliedInChat');
    case 'dismissed':
      return t('i18nWobba.inlineChoiceDismissed');
    case 'expired':
      return t('i18nWobba.inlineChoiceExpired');
    case 'invalidated':
    case 'withdrawn':
      return t('i18nWobba.inlineChoiceInvalidated');
  }
}

function readEncodedAnswers([choiceId, ...more]: readonly string[]) {
  if (more.length > 0 || !choiceId?.startsWith(QUESTION_ANSWERS_PREFIX)) return null;
  const answers = parseJson(choiceId.slice(QUESTION_ANSWERS_PREFIX.length));
  if (!isJsonObject(answers)) return null;
  return Object.entries(answers).flatMap(([id, answer]) => {
    const { data } = EncodedAnswerSchema.safeParse(answer);
    return data ? [{ id, ...data }] : [];
  });
}

/** Each choice id is a question's id, "=" and a label, which may itself hold that sign. */
function readPlainAnswers(choiceIds: readonly string[]) {
  const picked = new Map<string, string[]>();
  for (const choiceId of choiceIds) {
    const sign = choiceId.indexOf('=');
    const [id, label] = [choiceId.slice(0, Math.max(0, sign)), choiceId.slice(sign + 1)];
    if (label) picked.set(id, [...(picked.get(id) ?? []), label]);
  }
  return [...picked].map(([id, selected]) => ({ id, selected, other: '' }));
}
