/** Decides which secrets are announced, in which words, and whose field takes the focus. */
import { t } from '@/text';
import { elapsedSince } from '@/utils/clock';
import { promptOwnerSession, type SecretPrompt } from './secretPrompt';

/** Asks the field of one secret to take the focus the next time it is rendered. */
export type PendingFocus = {
  machineId: string | null;
  requestId: string | null;
  promptId: string;
  at: number;
};

/** The secrets that one persona asks for on one machine, oldest first. */
export type SecretNoticeGroup = { prompts: SecretPrompt[]; fresh: SecretPrompt[] };

type SecretNoticePlan = {
  groups: SecretNoticeGroup[];
  /** Notice keys of the prompts that are in the list for the first time, also of those that a view shows already. */
  seen: string[];
};

export const PENDING_FOCUS_TTL_MS = 60_000;
/** Most secrets that one notice names. */
export const NOTICE_LABEL_LIMIT = 3;

export function promptNoticeKey({ machineId, id }: SecretPrompt): string {
  return `${machineId ?? ''}:${id}`;
}

export function noticeKeyMachine(key: string): string | null {
  return key.slice(0, key.indexOf(':')) || null;
}

export function promptOwnerKey(prompt: SecretPrompt): string {
  const owner = prompt.wobbaId ?? promptOwnerSession(prompt) ?? `orphan:${prompt.id}`;
  return `${prompt.machineId ?? ''}\0${owner}`;
}

/** A prompt that is on screen when it first appears is never announced. */
export function planSecretNotices(
  prompts: readonly SecretPrompt[],
  {
    announced,
    claims,
    visibleRequests,
    requestIdOf,
  }: {
    announced: ReadonlySet<string>;
    /** How many views show the prompts of each session. */
    claims: ReadonlyMap<string, number>;
    visibleRequests: ReadonlyMap<string, number>;
    requestIdOf: (prompt: SecretPrompt) => string | null;
  },
): SecretNoticePlan {
  const groups = new Map<string, SecretNoticeGroup>();
  const seen: string[] = [];
  const isVisible = (prompt: SecretPrompt) =>
    visibleRequests.has(requestIdOf(prompt) ?? '') ||
    visibleRequests.has(prompt.id) ||
    claims.has(prompt.sessionId ?? '');

  for (const prompt of prompts) {
    if (prompt.embedded) continue;
    const ownerKey = promptOwnerKey(prompt);
    const group = groups.get(ownerKey) ?? { prompts: [], fresh: [] };
    groups.set(ownerKey, group);
    group.prompts.push(prompt);
    const key = promptNoticeKey(prompt);
    if (announced.has(key)) continue;
    seen.push(key);
    if (!isVisible(prompt)) group.fresh.push(prompt);
  }
  const byAge = (a: SecretPrompt, b: SecretPrompt) => a.createdAt - b.createdAt;
  for (const group of groups.values()) {
    group.prompts.sort(byAge);
    group.fresh.sort(byAge);
  }
  return { groups: [...groups.values()].filter(({ fresh }) => fresh.length > 0), seen };
}

export function focusTargets(pending: PendingFocus | null, prompt: SecretPrompt, now: number): boolean {
  if (!pending || elapsedSince(pending.at, now) > PENDING_FOCUS_TTL_MS) return false;
  if (pending.machineId && prompt.machineId && pending.machineId !== prompt.machineId) return false;
  return prompt.id === pending.promptId || prompt.id === pending.requestId;
}

/** The notice for the prompts of one group. */
export function secretNoticeText(
  prompts: readonly SecretPrompt[],
  wobbaName: string | null,
): { title: string; message: string } {
  const [first] = prompts;
  const owner = first?.ownerName ?? wobbaName;
  const source = sourceText(owner, first?.threadName ?? null);
  if (first && prompts.length === 1) {
    const { label, purpose } = first;
    const title = source
      ? t('i18nLive.inputNeededFrom', { source, label })
      : t('i18nLive.inputNeeded', { label });
    return { title, message: purpose };
  }
  const count = prompts.length;
  const title = source
    ? t('i18nLive.secretInputsNeededFrom', { source: owner ?? source, count })
    : t('i18nLive.secretInputsNeeded', { count });
  return { title, message: noticeLabels(prompts) };
}

export function noticeLabels(prompts: readonly SecretPrompt[]): string {
  const distinct = [...new Set(prompts.map(({ label }) => label))];
  const labels = distinct.slice(0, NOTICE_LABEL_LIMIT).join('、');
  return distinct.length > NOTICE_LABEL_LIMIT
    ? t('i18nLive.secretLabelsMore', { labels, count: distinct.length })
    : labels;
}

function sourceText(owner: string | null, thread: string | null): string | null {
  if (!thread) return owner;
  return owner
    ? t('i18nLive.secretSourceThread', { owner, thread })
    : t('i18nLive.secretSourceThreadOnly', { thread });
}
