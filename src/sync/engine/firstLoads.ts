/** Opens the screens that wait for data once the first lists of sessions and of machines have come. */
import { frontendLog } from '@/utils/tauri';
import { storage } from '../store/storage';

type FirstLoad = 'sessionsSync' | 'machinesSync';

export type FirstLoads = ReturnType<typeof createFirstLoads>;

export function createFirstLoads() {
  const awaited = new Set<FirstLoad>();
  let startedAt = 0;

  return {
    /** A later start waits again. */
    awaitFirstLoads: (): void => {
      startedAt = Date.now();
      awaited.add('sessionsSync').add('machinesSync');
    },
    finishFirstLoad: (load: FirstLoad): void => {
      if (!awaited.delete(load)) return;
      const elapsed = `(${Date.now() - startedAt}ms)`;
      frontendLog(`✅ ${load} first load ${elapsed}`, 'debug');
      if (awaited.size > 0) return;
      frontendLog(`✅ applyReady — isDataReady=true ${elapsed}`, 'debug');
      storage.getState().applyReady();
    },
  };
}
