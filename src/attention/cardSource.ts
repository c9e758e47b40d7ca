/** Where a card comes from, in words. */
import { t } from '@/text';
import { CARD_KINDS } from './cardKinds';
import { plainTitle } from './cardTitles';
import type { DecisionCard } from './decisionCard';

export type HandoffSource = { lead: string; thread: string | null };

/**
 * The persona and the thread of a hand-off that a thread has raised; null for any other card.
 * @param lead the persona's name
 */
export function handoffSourceFor(
  card: DecisionCard,
  lead: string | null,
  threadTitle: string | null,
): HandoffSource | null {
  const { kind, sessionId, wobbaId } = card;
  const name = lead?.trim();
  if (kind !== 'handoff' || !sessionId || !wobbaId || sessionId === wobbaId || !name) return null;
  return { lead: name, thread: shownTitle(card, threadTitle) };
}

export function sourceLineFor(card: DecisionCard, threadTitle: string | null): string | null {
  const { kind, sessionId, wobbaId, rationale } = card;
  if (!sessionId) return rationale;
  const title = shownTitle(card, threadTitle);
  const place =
    sessionId === wobbaId
      ? t('i18nWobba.mainConversation')
      : title
        ? t('i18nWobba.namedThread', { title })
        : t('i18nWobba.thread');
  // Machines begin some reasons with the conversation's id, which says nothing to a person.
  const reason = (rationale ?? '').replace(/^会话\s+\S+\s*/, '').trim();
  const shown = CARD_KINDS[kind].reason;
  if (shown === 'always') return `${place} · ${reason || t('i18nWobba.waitingApproval')}`;
  return shown === 'never' || !reason || rationale?.includes(sessionId) ? place : `${place} · ${reason}`;
}

function shownTitle({ sessionId }: DecisionCard, threadTitle: string | null): string | null {
  const title = threadTitle?.trim();
  return title && title !== sessionId ? plainTitle(title) : null;
}

/** Null for a name that looks machine-made: a web address, an IP address or a path. */
export function humanThreadName(name: string | null | undefined): string | null {
  const trimmed = name?.trim();
  if (!trimmed) return null;
  const isMachineMade = /https?:\/\/|www\.|\d{1,3}(?:\.\d{1,3}){3}|^[~./]/.test(trimmed);
  return isMachineMade ? null : trimmed;
}
