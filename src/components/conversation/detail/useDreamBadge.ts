/** Whether a persona's memory has news. The machine reorganises the memory in "dreams". */
import { useEffect, useState } from 'react';
import { startMachinePoll } from '@/sync/machines/machinePoll';
import { firstScreen } from '@/utils/firstScreen';
import { asJsonObject } from '@/utils/json';

export type DreamBadge = 'none' | 'new' | 'failed';

const POLL_MS = 60_000;

/** Reloads the badge whenever `refreshKey` changes. */
export function useDreamBadge(
  machineId: string | null | undefined,
  projectDir: string | null | undefined,
  enabled: boolean,
  refreshKey?: unknown,
): DreamBadge {
  // Identifies the memory that an answer belongs to. The machine and the folder are encoded
  // together, so that a change of either gives a different key.
  const memory = enabled && machineId ? JSON.stringify([machineId, projectDir]) : '';
  const [known, setKnown] = useState<{ memory: string; badge: DreamBadge }>({ memory: '', badge: 'none' });

  // biome-ignore lint/correctness/useExhaustiveDependencies: the refresh key is there to ask again.
  useEffect(() => {
    if (!enabled || !machineId) return;
    // An answer can arrive after the effect has ended, for example when the machine has changed.
    // The flag keeps it from overwriting newer state.
    let isOver = false;
    const note = (badge: DreamBadge) => {
      if (isOver) return;
      // Returning the current object lets React skip the update when a poll brings nothing new.
      setKnown((current) =>
        current.memory === memory && current.badge === badge ? current : { memory, badge },
      );
    };
    const ask = () =>
      fetchDreamBadge(machineId, projectDir).then(note, (error) => {
        // A failed request counts as no news.
        note('none');
        // Thrown again so that the promise handed to the poll still rejects.
        throw error;
      });
    const { stop } = startMachinePoll(machineId, ask, { everyMs: POLL_MS });
    return () => {
      isOver = true;
      stop();
    };
  }, [enabled, machineId, projectDir, memory, refreshKey]);

  // After a switch, the state holds the previous memory's badge until the first answer arrives.
  // Comparing the keys hides that badge at once, without resetting the state.
  return memory && known.memory === memory ? known.badge : 'none';
}

async function fetchDreamBadge(
  machineId: string,
  projectDir: string | null | undefined,
): Promise<DreamBadge> {
  await firstScreen();
  const { memoryRpc } = await import('@/sync/personas/memory/memoryClient');
  // With a folder the question is about its private memory, without one about the global memory.
  const params = projectDir ? { project_dir: projectDir, scope: 'private' } : { scope: 'global' };
  const { badge } = asJsonObject(await memoryRpc(machineId, 'dream_status', params));
  // The answer comes from the machine and isn't typed, so any unknown or missing value counts as
  // no news.
  return badge === 'new' || badge === 'failed' ? badge : 'none';
}
