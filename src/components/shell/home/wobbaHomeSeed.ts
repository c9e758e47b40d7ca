/** Which persona and main thread the home shows: before, while and after the persona is opened on its machine. */
import type { WobbaCapabilityStatus } from '@/sync/personas/homeMode';
import { t } from '@/text';

type Persona = { id: string; mainThreadId: string };

export type WobbaHomeSeed = { wobbaId: string | null; mainThreadId: string | null; offline: boolean };

export function wobbaHomeSeed({
  askedWobbaId,
  capability,
  snapshot,
  openedWobbaId,
  openedMainThreadId,
  known,
}: {
  /** Without one, the default persona is meant. */
  askedWobbaId: string | undefined;
  capability: WobbaCapabilityStatus;
  snapshot: { wobba: Persona } | null;
  openedWobbaId?: string;
  openedMainThreadId?: string;
  /** The record in the list of personas. */
  known?: Persona | null;
}): WobbaHomeSeed {
  const offline = capability !== 'supported';
  if (openedWobbaId) return { wobbaId: openedWobbaId, mainThreadId: openedMainThreadId ?? null, offline };
  const saved = !askedWobbaId || snapshot?.wobba.id === askedWobbaId ? snapshot?.wobba : undefined;
  const persona = known?.id && known.mainThreadId ? known : saved;
  return persona
    ? { wobbaId: persona.id, mainThreadId: persona.mainThreadId, offline }
    : { wobbaId: null, mainThreadId: null, offline: false };
}

export function offlineBannerText(cachedMessageCount: number): string {
  return t(cachedMessageCount > 0 ? 'wobbaUi.offline' : 'wobbaUi.offlineNoCache');
}
