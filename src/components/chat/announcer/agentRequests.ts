/** Lists what agents ask of the user, in the words of which a screen reader learns of it. */
import { confirmDetailsFor } from '@/attention/cardDetails';
import { decisionTitleFor, permissionInputOf, permissionToolOf } from '@/attention/cardTitles';
import type { DecisionCard } from '@/attention/decisionCard';
import type { DecisionDockState } from '@/attention/decisionDockStore';
import type { SecretPrompt } from '@/attention/secretPrompt';
import type { UserQuestion } from '@/attention/userQuestion';
import { requestInWords } from '@/components/tools/permission/permissionDetails';
import type { StorageState } from '@/sync/store/types';
import { t } from '@/text';
import { revealHidden } from '@/utils/revealHidden';

export type AgentRequest = {
  /** A card and the request for which it stands share one of these. */
  ids: readonly (string | null)[];
  /**
   * For a card without a session this holds its wobbaId, and it may be null.
   */
  sessionId: string | null;
  /** The machine that lists it as a card. */
  machineId?: string | null;
  /** Null where a notice tells of it. */
  words: () => string | null;
};

export type AskingStores = {
  sessions: StorageState['sessions'];
  cards: DecisionDockState['cards'];
  questions: readonly UserQuestion[];
  secrets: readonly SecretPrompt[];
  /** A notice announces what is asked in other conversations without a card. */
  isInFront: (sessionId: string) => boolean;
};

/**
 * Collects the requests from four sources without merging them: a request and its card can both be
 * in the list, and the caller pairs them by their ids. The order matters to a caller that takes
 * the first match, since cards come last.
 */
export function openRequests({
  sessions,
  cards,
  questions,
  secrets,
  isInFront,
}: AskingStores): AgentRequest[] {
  const requests: AgentRequest[] = [];
  for (const { id: sessionId, agentState, metadata } of sessions.values()) {
    for (const [id, request] of Object.entries(agentState?.requests ?? {})) {
      // Whether the conversation is in front is checked when the words are asked for, not when the
      // list is built, because the user may switch in between.
      const words = () => (isInFront(sessionId) ? requestInWords(request, metadata) : null);
      requests.push({ ids: [id], sessionId, words });
    }
  }
  // The text is built at once, but the check for the front waits for the call. Without a session
  // the result is null.
  const unlessNoticed = (sessionId: string | null, words: string) => () =>
    sessionId && isInFront(sessionId) ? words : null;
  for (const {
    id,
    sessionId,
    questions: [first],
  } of questions) {
    // Only the first of several questions is put into words.
    const words = labelled(t('i18nSession.choiceNeeded'), first?.question ?? '');
    requests.push({ ids: [id], sessionId, words: unlessNoticed(sessionId, words) });
  }
  for (const { id, cardId, sessionId, label } of secrets) {
    const words = t('i18nLive.inputNeeded', { label: revealHidden(label) });
    // The cardId links the prompt to its card. The loop below leaves out cards of the kind
    // 'secret', so the prompt alone speaks for them.
    requests.push({ ids: [id, cardId], sessionId, words: unlessNoticed(sessionId, words) });
  }
  for (const card of cards) {
    const { id, correlationId, sourceMachineId: machineId, kind, status, later } = card;
    // Cards that are no longer pending, or that are set to later, ask nothing now.
    if (status !== 'pending' || later || kind === 'secret') continue;
    const sessionId = card.sessionId ?? card.wobbaId;
    // Unlike the other sources, a card has words wherever the user is, so it is also announced
    // from a conversation that isn't in front.
    requests.push({ ids: [id, correlationId], sessionId, machineId, words: () => cardInWords(card) });
  }
  return requests;
}

function cardInWords(card: DecisionCard): string {
  const title = revealHidden(decisionTitleFor(card));
  const tool = permissionToolOf(card);
  // This comes before the switch, so a card for a tool permission is worded by the same function
  // as a request in a session, whatever its kind.
  if (tool) return requestInWords({ tool, arguments: permissionInputOf(card) }, null);
  switch (card.kind) {
    case 'question':
      return labelled(t('i18nSession.choiceNeeded'), title);
    case 'confirm': {
      const { categoryLabel, rows } = confirmDetailsFor(card);
      const details = rows.map(({ label, value }) =>
        t('common.labelled', { label, value: revealHidden(value) }),
      );
      const question = labelled(categoryLabel ?? t('i18nWobba.decisionNeeded'), title);
      // The question comes first, then each row on a line of its own: two rows make three lines.
      return [question, ...details].join('\n');
    }
    default:
      // Without a title of its own, the card is read by the derived title alone, with no label
      // before it.
      return card.title ? labelled(t('i18nWobba.decisionNeeded'), title) : title;
  }
}

function labelled(label: string, value: string): string {
  return t('common.labelled', { label, value: revealHidden(value) });
}
