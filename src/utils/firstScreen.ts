/**
 * Tells when the first screen stands, for what loads beside it and should not make it wait. Whatever is drawn counts as one,
 * unless it says that the content for which the user came is still on its way.
 */
import { platformName } from '@/platform/runningApp';
import { idleTask } from './whenIdle';

/** For content that is long in coming, as from a machine that doesn't answer. What waits includes menus and warnings. */
const GIVE_UP_AFTER_MS = 5_000;

let stands = () => {};
let standing: Promise<void> | null = null;
let isDrawn = false;
let waits = 0;

/** Settles at once in an installed app, where nothing has to be fetched. */
export function firstScreen(): Promise<void> {
  standing ??= new Promise((resolve) => {
    stands = resolve;
    if (platformName() === 'web') setTimeout(resolve, GIVE_UP_AFTER_MS);
    else resolve();
  });
  return standing;
}

/** For the navigation, once it has drawn a screen. */
export function firstScreenStands(): void {
  isDrawn = true;
  if (waits > 0) return;
  void firstScreen();
  stands();
}

/** For a screen without its content. Gives the function that ends the wait. */
export function firstScreenWaits(): () => void {
  waits += 1;
  return () => {
    waits -= 1;
    // What takes the place of a spinner may wait in its turn.
    idleTask(() => {
      if (isDrawn) firstScreenStands();
    });
  };
}
