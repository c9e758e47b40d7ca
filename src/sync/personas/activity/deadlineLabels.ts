/** How much time a thread has left, and how long ago it reached something. */
import type { WorkItemThread } from '../../tasks/workItemRecords';

export type DeadlineBadge = { kind: 'overdue' | 'left'; minutes: number };

export const MINUTE_MS = 60_000;
/** Durations from here on are shown in days and hours. */
const DAYS_FROM_HOURS = 48;

/** Such as "59m", "1h05m" and "2d0h". */
export function formatDuration(ms: number): string {
  const minutes = Math.floor(Math.max(0, ms) / MINUTE_MS);
  const hours = Math.floor(minutes / 60);
  if (hours === 0) return `${minutes}m`;
  if (hours < DAYS_FROM_HOURS) return `${hours}h${String(minutes % 60).padStart(2, '0')}m`;
  return `${Math.floor(hours / 24)}d${hours % 24}h`;
}

/** Null for a thread that has ended, or has all the time it wants. */
export function deadlineBadge(
  { state, deadlineAtMs }: Pick<WorkItemThread, 'state' | 'deadlineAtMs'>,
  nowMs: number,
): DeadlineBadge | null {
  if (deadlineAtMs === undefined || (state !== 'running' && state !== 'unknown')) return null;
  const minutes = (nowMs - deadlineAtMs) / MINUTE_MS;
  return minutes >= 0
    ? { kind: 'overdue', minutes: Math.floor(minutes) }
    : { kind: 'left', minutes: Math.ceil(-minutes) };
}

export function milestoneLine(
  { lastMilestone, lastMilestoneAtMs }: Pick<WorkItemThread, 'lastMilestone' | 'lastMilestoneAtMs'>,
  nowMs: number,
): { ago: string; text: string } | null {
  const text = lastMilestone?.trim();
  return text ? { ago: formatDuration(nowMs - (lastMilestoneAtMs ?? nowMs)), text } : null;
}
