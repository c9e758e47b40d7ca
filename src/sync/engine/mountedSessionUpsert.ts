/** Whether a session's row that a machine pushed may take the place of the held one, and whether its transcript lags behind. */
import type { IncomingSession, Session } from '../store/types';
import { listWatermarkOf, residentNewestAt } from '../transcript/loadRules/transcriptFreshness';

export type MountedSessionUpsert = 'apply' | 'ignore' | 'recover';

/** "recover": the open transcript lacks something that the row tells of. */
export function mountedSessionUpsert(
  stored: Session | null | undefined,
  incoming: IncomingSession,
  isOpen: boolean,
  residentMessages: readonly { createdAt: number }[] | null | undefined,
): MountedSessionUpsert {
  if (!stored) return 'apply';
  if (!isSameThread(stored, incoming)) return 'ignore';
  const held = listWatermarkOf(stored);
  const told = listWatermarkOf(incoming);
  // Where it tells of a newer message, the machine's clock was set back.
  const tellsNewerMessage =
    (incoming.lastMessagePreview?.seq ?? 0) > (stored.lastMessagePreview?.seq ?? Number.POSITIVE_INFINITY);
  const isOlder = told.seq < held.seq || (told.updatedAt < held.updatedAt && !tellsNewerMessage);
  if (isOlder) return 'ignore';

  if (!isOpen || incoming.projection?.visibility?.archived) return 'apply';
  const tellsNothingNew = told.seq === held.seq && told.updatedAt === held.updatedAt;
  const isResident = told.updatedAt > 0 && residentNewestAt(residentMessages ?? []) >= told.updatedAt;
  return tellsNothingNew || isResident ? 'apply' : 'recover';
}

function isSameThread(stored: Session, incoming: IncomingSession): boolean {
  const machineId = stored.metadata?.machineId;
  return (
    Boolean(machineId) &&
    machineId === incoming.metadata?.machineId &&
    (stored.ownerSessionId ?? null) === (incoming.ownerSessionId ?? null) &&
    parentThreadIdOf(stored) === parentThreadIdOf(incoming)
  );
}

function parentThreadIdOf({ projection }: Pick<Session, 'projection'>): string | null {
  return projection?.lineage?.parentThreadId ?? null;
}
