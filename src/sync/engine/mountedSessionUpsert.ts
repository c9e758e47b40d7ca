/**
 * Decides whether a session's row that a machine pushed may replace the stored one, and whether its transcript lags behind.
 */
import type { IncomingSession, Session } from '../store/types';
import { listWatermarkOf, residentNewestAt } from '../transcript/loadRules/transcriptFreshness';

export type MountedSessionUpsert = 'apply' | 'ignore' | 'recover';

/** "recover" means that the row applies and the open transcript lacks some of its messages. */
export function mountedSessionUpsert(
  stored: Session | null | undefined,
  incoming: IncomingSession,
  isOpen: boolean,
  residentMessages: readonly { createdAt: number }[] | null | undefined,
): MountedSessionUpsert {
  if (!stored) return 'apply';
  if (!isSameThread(stored, incoming)) return 'ignore';
  const current = listWatermarkOf(stored);
  const reported = listWatermarkOf(incoming);
  // An older row with a newer message comes from a machine whose clock was set back.
  const hasNewerMessage =
    (incoming.lastMessagePreview?.seq ?? 0) > (stored.lastMessagePreview?.seq ?? Number.POSITIVE_INFINITY);
  const isOlder = reported.seq < current.seq || (reported.updatedAt < current.updatedAt && !hasNewerMessage);
  if (isOlder) return 'ignore';

  if (!isOpen || incoming.projection?.visibility?.archived) return 'apply';
  const isUnchanged = reported.seq === current.seq && reported.updatedAt === current.updatedAt;
  const isResident = reported.updatedAt > 0 && residentNewestAt(residentMessages ?? []) >= reported.updatedAt;
  return isUnchanged || isResident ? 'apply' : 'recover';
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
