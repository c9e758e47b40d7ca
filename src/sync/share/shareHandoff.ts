/** Which waiting draft opens which screen. */
import type { Href } from 'expo-router';
import type { ShareDraft } from './shareDraft';

/** Lets the system finish bringing the app to the front, and a link open its own screen first. */
export const HANDOFF_DELAY_MS = 800;

/** The drafts that had their screen since the app started. */
export const routedShareIds = new Set<string>();

export function pickHandoffDraft(
  drafts: readonly ShareDraft[],
  routed: ReadonlySet<string>,
): ShareDraft | null {
  return drafts.find(({ id, phase }) => phase !== 'sent' && !routed.has(id)) ?? null;
}

export function handoffRoute({ id, origin }: Pick<ShareDraft, 'id' | 'origin'>): Href {
  if (origin === 'quick') return { pathname: '/quick-ask', params: { id } };
  return { pathname: '/share', params: origin === 'ask' ? { id, ask: '1' } : { id } };
}
