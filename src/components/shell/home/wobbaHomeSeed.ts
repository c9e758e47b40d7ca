/**
 * Determines which persona and main thread the home shows before, while and after the persona is opened on
 * its machine.
 */
import { t } from '@/text';

type Persona = { id: string; mainThreadId: string };

export type WobbaHomeSeed = { wobbaId: string | null; mainThreadId: string | null };

export function wobbaHomeSeed({
  requestedWobbaId,
  snapshot,
  openedWobbaId,
  openedMainThreadId,
  known,
}: {
  /** Undefined requests the default persona. */
  requestedWobbaId: string | undefined;
  snapshot: { wobba: Persona } | null;
  openedWobbaId?: string;
  openedMainThreadId?: string;
  /** The persona's record in the list of personas. */
  known?: Persona | null;
}): WobbaHomeSeed {
  if (openedWobbaId) return { wobbaId: openedWobbaId, mainThreadId: openedMainThreadId ?? null };
  const saved = !requestedWobbaId || snapshot?.wobba.id === requestedWobbaId ? snapshot?.wobba : undefined;
  const persona = known?.id && known.mainThreadId ? known : saved;
  return { wobbaId: persona?.id ?? null, mainThreadId: persona?.mainThreadId ?? null };
}

export function offlineBannerText(cachedMessageCount: number): string {
  return t(cachedMessageCount > 0 ? 'wobbaUi.offline' : 'wobbaUi.offlineNoCache');
}
