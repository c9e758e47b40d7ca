/** Which tool cards the user opened or closed, for as long as the app runs. */
import { FOLD_OVERRIDE_LIMIT } from '@/sync/transcript/transcriptLimits';
import { RecentMap } from '@/utils/RecentMap';

type DisclosureKey = string | undefined;

/** Whether each card is open, by its key. */
const choices = new RecentMap<string, boolean>(FOLD_OVERRIDE_LIMIT);

/** Undefined for a call without any id: the choice for its card isn't remembered. */
export function toolCardDisclosureKey({
  sessionId = 'local',
  messageId,
  callId,
}: {
  sessionId?: string;
  messageId?: string;
  callId?: string;
}): DisclosureKey {
  const ids = [messageId, callId].filter(Boolean);
  return ids.length > 0 ? [sessionId, ...ids].join(':') : undefined;
}

export function getToolCardExpanded(key: DisclosureKey, fallback: boolean): boolean {
  return (key === undefined ? undefined : choices.peek(key)) ?? fallback;
}

export function rememberToolCardExpanded(key: DisclosureKey, isExpanded: boolean): void {
  if (key !== undefined) choices.set(key, isExpanded);
}

export function resetToolCardExpanded(): void {
  choices.clear();
}

export function expandedToolCardCount(): number {
  return choices.size;
}
