/** Which persona and main thread the home shows: before, while and after the persona is opened on its machine. */
import type { WobbaCapabilityStatus } from '@/sync/personas/homeMode';
import { t } from '@/text';

type Persona = { id: string; mainThreadId: string };

export type WobbaHomeSeed = { wobbaId: string | null; mainThreadId: string | null; offline: boolean };

export function wobbaHomeSeed({
  isRootHome,
  capability,
  snapshot,
  openedWobbaId,
  openedMainThreadId,
  known,
}: {
  /** No persona was asked for, so the default one is meant. Only that has a snapshot. */
  isRootHome: boolean;
  capability: WobbaCapabilityStatus;
  snapshot: { wobba: Persona } | null;
  openedWobbaId?: string;
  openedMainThreadId?: string;
  /** The record in the list of personas. */
  known?: Persona | null;
}): WobbaHomeSeed {
  const offline = capability !== 'supported';
  if (openedWobbaId) return { wobbaId: openedWobbaId, mainThreadId: openedMainThreadId ?? null, offline };
  const saved = isRootHome ? snapshot?.wobba : undefined;
  const persona = known?.id && known.mainThreadId ? known : saved;
  return persona
    ? { wobbaId: persona.id, mainThreadId: persona.mainThreadId, offline }
    : { wobbaId: null, mainThreadId: null, offline: false };
}

export function offlineBannerText(cachedMessageCount: number): string {
  return t(cachedMessageCount > 0 ? 'wobbaUi.offline' : 'wobbaUi.offlineNoCache');
}
