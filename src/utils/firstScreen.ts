/** Tells when the first screen stands, for what loads beside it and should not make it wait. */
import { platformName } from '@/platform/runningApp';

/** For a home that has nothing to show yet, and a long one: a slow start is what this helps. */
const GIVE_UP_AFTER_MS = 10_000;

let stands = () => {};
let standing: Promise<void> | null = null;

/** Settles at once in an installed app, where nothing has to be fetched. */
export function firstScreen(): Promise<void> {
  standing ??= new Promise((resolve) => {
    stands = resolve;
    if (platformName() === 'web') setTimeout(resolve, GIVE_UP_AFTER_MS);
    else resolve();
  });
  return standing;
}

/** For the screens with which the app starts, once they show what the user came for. */
export function firstScreenStands(): void {
  void firstScreen();
  stands();
}
