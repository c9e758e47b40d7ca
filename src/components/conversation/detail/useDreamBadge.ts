/** Whether a persona's memory has news. In its dreams, the machine puts in order what the persona remembers. */
import { useEffect, useState } from 'react';
import { memoryRpc } from '@/sync/personas/memory/memoryClient';
import { asJsonObject } from '@/utils/json';
import { visibleInterval } from '@/utils/visibleInterval';

export type DreamBadge = 'none' | 'new' | 'failed';

const POLL_MS = 60_000;

/** Asks the machine again whenever `refreshKey` changes. */
export function useDreamBadge(
  machineId: string | null | undefined,
  projectDir: string | null | undefined,
  enabled: boolean,
  refreshKey?: unknown,
): DreamBadge {
  const memory = enabled && machineId ? JSON.stringify([machineId, projectDir]) : '';
  const [known, setKnown] = useState<{ memory: string; badge: DreamBadge }>({ memory: '', badge: 'none' });

  // biome-ignore lint/correctness/useExhaustiveDependencies: the refresh key is there to ask again.
  useEffect(() => {
    if (!enabled || !machineId) return;
    let isOver = false;
    const ask = async () => {
      const badge = await fetchDreamBadge(machineId, projectDir);
      if (isOver) return;
      setKnown((held) => (held.memory === memory && held.badge === badge ? held : { memory, badge }));
    };
    void ask();
    const stop = visibleInterval(() => void ask(), POLL_MS);
    return () => {
      isOver = true;
      stop();
    };
  }, [enabled, machineId, projectDir, memory, refreshKey]);

  return memory && known.memory === memory ? known.badge : 'none';
}

/** A machine that can't tell has no news. */
async function fetchDreamBadge(
  machineId: string,
  projectDir: string | null | undefined,
): Promise<DreamBadge> {
  const params = projectDir ? { project_dir: projectDir, scope: 'private' } : { scope: 'global' };
  try {
    const { badge } = asJsonObject(await memoryRpc(machineId, 'dream_status', params));
    return badge === 'new' || badge === 'failed' ? badge : 'none';
  } catch {
    return 'none';
  }
}
