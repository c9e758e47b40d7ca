import { isAppActive, watchAppState } from '@/platform/appState';
import { type Clock, systemClock } from './clock';

/**
 * Runs at regular intervals while the app is visible. If it was due while the app was hidden, it runs once on the
 * return. Returns the function that ends it.
 */
export function visibleInterval(run: () => void, periodMs: number, clock: Clock = systemClock): () => void {
  let dueAt = clock.now() + periodMs;
  let cancel = () => {};
  const wait = () => {
    cancel = clock.after(Math.max(0, dueAt - clock.now()), () => {
      dueAt = clock.now() + periodMs;
      wait();
      run();
    });
  };
  const follow = (active: boolean) => {
    cancel();
    if (active) wait();
  };
  follow(isAppActive());
  const stopWatching = watchAppState(follow);
  return () => {
    stopWatching();
    cancel();
  };
}
