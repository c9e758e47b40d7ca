import { isAppActive, watchAppState } from '@/platform/appState';
import { type Clock, systemClock } from './clock';

/**
 * Runs at regular times while the app is visible. Of the times that fall into an absence, one is made up for on
 * the return. Gives the function that ends it.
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
