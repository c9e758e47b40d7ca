/** Opens the screens that wait for data once the first lists of sessions and of machines have come. */
import { log } from '@/utils/debugLog';
import { storage } from '../store/storage';

type FirstLoad = 'sessionsSync' | 'machinesSync';

export type FirstLoads = ReturnType<typeof createFirstLoads>;

export function createFirstLoads() {
  const awaited = new Set<FirstLoad>();
  let startedAt = 0;

  return {
    /** A later start waits anew. */
    awaitFirstLoads: (): void => {
      startedAt = Date.now();
      awaited.add('sessionsSync').add('machinesSync');
    },
    finishFirstLoad: (load: FirstLoad): void => {
      if (!awaited.delete(load)) return;
      const elapsed = `(${Date.now() - startedAt}ms)`;
      log.log(`✅ ${load} first load ${elapsed}`);
      if (awaited.size > 0) return;
      log.log(`✅ applyReady — isDataReady=true ${elapsed}`);
      storage.getState().applyReady();
    },
  };
}
