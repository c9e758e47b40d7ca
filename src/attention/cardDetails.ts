/** What a confirm card asks the user to confirm, and what a hand-off card asks them to do. */
import { t } from '@/text';
import { asJsonObject, isJsonObject, textOf } from '@/utils/json';
import { trimmedField } from '@/utils/trimmedField';
import type { DetailRow } from './cardTitles';
import { cardFact, cardTitle, type DecisionCard } from './decisionCard';

export type ConfirmDetails = { categoryLabel: string | null; highRisk: boolean; rows: DetailRow[] };

const CATEGORIES = new Map<unknown, 'payment' | 'outbound' | 'irreversible' | 'device'>([
  ['money', 'payment'],
  ['outbound', 'outbound'],
  ['irreversible', 'irreversible'],
  ['device', 'device'],
]);

export function confirmDetailsFor(card: DecisionCard): ConfirmDetails {
  const fact = asJsonObject(cardFact(card, 'confirm'));
  const { category, risk, amount, currency } = fact;
  const key = CATEGORIES.get(category);
  const sum = typeof amount === 'number' && Number.isFinite(amount) ? String(amount) : null;
  const rows = [
    [t(category === 'device' ? 'i18nWobba.device' : 'i18nWobba.target'), trimmedField(fact, 'target')],
    [t('i18nWobba.amount'), sum && typeof currency === 'string' ? `${sum} ${currency}` : sum],
    [t('i18nWobba.content'), trimmedField(fact, 'details')],
  ] as const;
  return {
    // A high risk shows even if this version has no label for its category.
    categoryLabel: key ? t(`i18nWobba.${key}`) : risk === 'high' ? trimmedField(fact, 'category') : null,
    highRisk: risk === 'high',
    rows: rows.flatMap(([label, value]) => (value ? [{ label, value }] : [])),
  };
}

/** How the user can take the step over: on the desktop that raised the card, or through an action of a host plugin. */
export type HandoffRoute = { kind: 'local' } | { kind: 'plugin-rpc'; pluginId: string; method: string };

export type HandoffDetails = {
  what: string;
  reason: string | null;
  /** The conversation whose browser pane holds the page to take over. */
  sessionId: string | null;
  targetId: string | null;
  /** Names the code that the user must enter. */
  codeLabel: string | null;
  codePromptId: string | null;
  routes: readonly HandoffRoute[];
};

export function handoffDetailsFor(card: DecisionCard): HandoffDetails | null {
  if (card.kind !== 'handoff') return null;
  const fact = asJsonObject(cardFact(card, 'handoff'));
  const codeLabel = textOf(fact.codeLabel) || null;
  const ownPrompt = codeLabel && typeof fact.timeoutSecs === 'number' ? card.id : null;
  const takeover = Array.isArray(fact.takeover) ? fact.takeover : cardFact(card, 'handoff-takeover');
  return {
    what: textOf(fact.what) || cardTitle(card),
    reason: textOf(fact.reason) || card.rationale,
    sessionId: textOf(fact.sessionId) || card.sessionId,
    targetId: textOf(fact.targetId) || null,
    codeLabel,
    codePromptId: textOf(fact.codePromptId) || ownPrompt,
    routes: Array.isArray(takeover) ? takeover.flatMap((route) => handoffRouteOf(route) ?? []) : [],
  };
}

function handoffRouteOf(value: unknown): HandoffRoute | null {
  if (!isJsonObject(value)) return null;
  if (value.kind === 'local') return { kind: 'local' };
  const pluginId = textOf(value.pluginId);
  const method = textOf(value.method);
  return value.kind === 'plugin-rpc' && pluginId && method ? { kind: 'plugin-rpc', pluginId, method } : null;
}

export type HandoffButtons = { takeover: boolean; done: boolean; declineQuiet: true };

/** A step that needs a code is done by entering it, so it has no "Done" button. */
export function handoffButtonsFor({ targetId, codeLabel, codePromptId }: HandoffDetails): HandoffButtons {
  return { takeover: targetId !== null, done: !(codeLabel && codePromptId), declineQuiet: true };
}

/** @param isOwner the app runs on the machine that raised the card */
export function handoffRouteFor({ routes }: HandoffDetails, isOwner: boolean): HandoffRoute | null {
  return routes.find(({ kind }) => kind === (isOwner ? 'local' : 'plugin-rpc')) ?? null;
}
