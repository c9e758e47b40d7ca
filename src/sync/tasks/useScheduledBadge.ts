/** How many scheduled tasks of a machine are active, and how many of them need a look. */
import { useEffect } from 'react';
import { create } from 'zustand';
import { withEntry } from '@/utils/mapEntries';
import { createSharedRuns } from '@/utils/sharedRuns';
import { startMachinePoll } from '../machines/machinePoll';
import {
  readScheduledTasks,
  type ScheduledTask,
  subscribeScheduledTasks,
  taskStatusOf,
} from '../ops/scheduledTasks';

export type ScheduledBadge = { count: number; attention: number };

const REFRESH_MS = 300_000;
const NONE: ScheduledBadge = { count: 0, attention: 0 };

const useBadges = create<{ badges: ReadonlyMap<string, ScheduledBadge> }>()(() => ({ badges: new Map() }));
const keepFresh = createSharedRuns(startRefresher);

export function useScheduledBadge(machineId: string | null | undefined): ScheduledBadge {
  useEffect(() => {
    if (machineId) return keepFresh(machineId);
  }, [machineId]);
  return useBadges(({ badges }) => badges.get(machineId ?? '') ?? NONE);
}

export function scheduledBadgeOf(tasks: readonly ScheduledTask[]): ScheduledBadge {
  const active = tasks.filter((task) => taskStatusOf(task) === 'active');
  return { count: active.length, attention: active.filter(needsAttention).length };
}

function needsAttention({ state }: ScheduledTask): boolean {
  const keepsFailing = state.last_status === 'failed' && (state.consecutive_errors ?? 0) > 0;
  return keepsFailing || state.outcomes.some(({ errored, reported }) => errored && !reported);
}

function startRefresher(machineId: string): () => void {
  const refresh = async () => {
    const badge = scheduledBadgeOf(await readScheduledTasks(machineId));
    useBadges.setState(({ badges }) => {
      const current = badges.get(machineId);
      const isSame = current?.count === badge.count && current.attention === badge.attention;
      return isSame ? {} : { badges: withEntry(badges, machineId, badge) };
    });
  };
  const watch = (onChange: () => void) => subscribeScheduledTasks(machineId, onChange);
  // A machine that can't be reached keeps its last badge.
  return startMachinePoll(machineId, refresh, { everyMs: REFRESH_MS, watch }).stop;
}
