/** Names in place of ids: agents' notes mention cards, tasks and threads by ids that mean nothing to a person. */
import { cardFact, type DecisionCard } from '@/attention/decisionCard';
import { t } from '@/text';
import { asJsonObject } from '@/utils/json';
import { rememberEach } from '@/utils/remember';
import { trimmedField } from '@/utils/trimmedField';
import { displayTaskTitle } from '../../tasks/taskTitles';
import type { WobbaWorkItem, WorkItemCard, WorkItemThread } from '../../tasks/workItemRecords';
import { wholeThreadTitle } from '../texts/threadTitle';

type NamedThread = Pick<WorkItemThread, 'threadId' | 'title' | 'createdAtMs'>;
type NamedCard = Pick<WorkItemCard, 'cardId' | 'title'>;
type Members = { threads: readonly NamedThread[]; cards: readonly NamedCard[] };
type NamedItem = Members & Pick<WobbaWorkItem, 'todoId' | 'title' | 'createdAtMs'>;

/** The text to show for each id. */
export type IdNames = ReadonlyMap<string, string>;

const NAME_MAX_CHARS = 60;

const CARD_ID = String.raw`\bcard_[A-Za-z\d-]{6,}\b`;
const TASK_ID = String.raw`\btodo_[A-Za-z\d-]{4,}\b`;
const UUID = String.raw`\b[\da-fA-F]{8}-(?:[\da-fA-F]{4}-){3}[\da-fA-F]{12}\b`;
const SLUG = String.raw`\b[a-z]+-[a-z]+-[\da-f]{6}\b`;
const RAW_ID = new RegExp(`^(?:${CARD_ID}|${TASK_ID}|${UUID}|${SLUG})$`);
const IDS_IN_TEXT = new RegExp(`(${CARD_ID})|(${TASK_ID})|${UUID}|${SLUG}`, 'g');

/** The fields in which a card says what it is about, the best first. */
const DESCRIPTIVE_FIELDS = ['question', 'summary', 'what', 'reason'];

/** Whether a title is missing, or is only an id. */
export function isRawId(text: string | null | undefined, ownId?: string): boolean {
  const trimmed = text?.trim() ?? '';
  return trimmed === '' || trimmed === ownId || RAW_ID.test(trimmed);
}

export function genericCardLabel(): string {
  return t('i18nSession.wiCardFallback');
}

export function genericThreadLabel(): string {
  return t('i18nSession.wiThreadFallback');
}

/** `stored` is the whole card of that id, which may say more than its entry in the work item. */
export function cardLabel({ cardId, title }: NamedCard, stored?: DecisionCard | null): string {
  const own = isRawId(title, cardId) ? null : title;
  const words = own ?? (stored ? wordsOfCard(stored) : null);
  return words ? oneLine(words) : genericCardLabel();
}

export function threadLabel({ threadId, title, createdAtMs }: NamedThread): string {
  if (isRawId(title, threadId)) return genericThreadLabel();
  const label = displayTaskTitle(wholeThreadTitle(title), createdAtMs);
  return isRawId(label) ? genericThreadLabel() : label;
}

export function idNamesFor(
  { items, unlinked }: { items: readonly NamedItem[]; unlinked: Members },
  storedCards: readonly DecisionCard[],
): IdNames {
  const stored = new Map(storedCards.map((card) => [card.id, card]));
  const names = new Map<string, string>();
  const quoted = (name: string, generic?: string) =>
    name === generic ? name : t('i18nSession.wiQuotedName', { name });
  const nameMembers = ({ threads, cards }: Members) => {
    for (const thread of threads) {
      names.set(thread.threadId, quoted(oneLine(threadLabel(thread)), genericThreadLabel()));
    }
    for (const card of cards) {
      names.set(card.cardId, quoted(cardLabel(card, stored.get(card.cardId)), genericCardLabel()));
    }
  };
  for (const item of items) {
    const { todoId, title, createdAtMs } = item;
    if (!isRawId(title, todoId)) names.set(todoId, quoted(oneLine(displayTaskTitle(title, createdAtMs))));
    nameMembers(item);
  }
  nameMembers(unlinked);
  return names;
}

export function humanizeIds(text: string, names: IdNames): string {
  const known = knownIds(names);
  const named = known ? text.replace(known, (id) => names.get(id) ?? id) : text;
  return named.replace(IDS_IN_TEXT, (_id, card?: string, task?: string) => {
    if (card) return genericCardLabel();
    return task ? t('i18nSession.wiGenericItem') : genericThreadLabel();
  });
}

/** All ids in one expression, the longest first: one id can be the beginning of another. */
const knownIds = rememberEach((names: IdNames) => {
  const ids = [...names.keys()].filter(Boolean).sort((a, b) => b.length - a.length);
  return ids.length > 0 ? new RegExp(ids.map(escapePattern).join('|'), 'g') : null;
});

function escapePattern(text: string): string {
  return text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
}

function wordsOfCard(card: DecisionCard): string | null {
  const { questions } = asJsonObject(cardFact(card, 'question'));
  const questionTexts = Array.isArray(questions)
    ? questions.map((question) => trimmedField(question, 'question'))
    : [];
  const factTexts = card.facts.flatMap(({ value }) =>
    DESCRIPTIVE_FIELDS.map((field) => trimmedField(value, field)),
  );
  if (!isRawId(card.title, card.id)) return card.title;
  return [questionTexts.find(Boolean), ...factTexts, card.rationale].find((text) => !isRawId(text)) ?? null;
}

/** Counted in code points, so that no character is cut in two. */
function oneLine(text: string): string {
  const chars = [...text.replace(/\s+/g, ' ').trim()];
  return chars.length > NAME_MAX_CHARS ? `${chars.slice(0, NAME_MAX_CHARS).join('')}…` : chars.join('');
}
