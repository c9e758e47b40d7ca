import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { machineGetNewestMessages } from '@/sync/ops/sessionLists';
import {
  PICK_PREVIEW_ROWS,
  type PickPreview,
  pickPreviewFromRows,
  resolveInlinePickPreview,
} from '@/sync/personas/texts/pickPreview';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useDaemonSupports } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { TRANSCRIPT_VIEW_SYNC_V2 } from '@/sync/transcriptLoader/openRoute';

/**
 * Returns the last message of a persona's main conversation. It is requested only from machines whose lists
 * don't include it.
 */
export function useWobbaPickPreview(
  machineId: string | null | undefined,
  sessionId: string | null | undefined,
  wobbaPreview: WobbaRecord['lastMessagePreview'],
): PickPreview | null {
  const updatedAt = useStorage(({ sessions }) => sessions.get(sessionId ?? '')?.updatedAt ?? null);
  const sessionPreview = useStorage(({ sessions }) => sessions.get(sessionId ?? '')?.lastMessagePreview);
  const hasListPreview = useDaemonSupports(machineId, TRANSCRIPT_VIEW_SYNC_V2);
  const isInline = !!wobbaPreview || !!sessionPreview || hasListPreview;
  const fetched = useKeyedLoad(
    machineId && sessionId && !isInline ? [machineId, sessionId] : null,
    async ([machine, session]) =>
      pickPreviewFromRows(await machineGetNewestMessages(machine, session, PICK_PREVIEW_ROWS)),
  );

  if (isInline) return resolveInlinePickPreview(wobbaPreview, sessionPreview, updatedAt);
  if (fetched.data) return { text: fetched.data.text, at: fetched.data.at ?? updatedAt };
  return updatedAt ? { text: '', at: updatedAt } : null;
}
