/**
 * Tracks when the first screen is complete, for work that must not delay it. Any screen counts, unless it reports that
 * its main content is still loading.
 */
import { platformName } from '@/platform/runningApp';
import { idleTask } from './whenIdle';

/**
 * Longest wait for content, which may never come from a machine that doesn't answer. Menus and warnings wait for the
 * first screen, too.
 */
const GIVE_UP_AFTER_MS = 5_000;

let stands = () => {};
let standing: Promise<void> | null = null;
let isDrawn = false;
let waits = 0;

/** Resolves when the first screen is complete; at once in an installed app, where nothing has to be fetched. */
export function firstScreen(): Promise<void> {
  standing ??= new Promise((resolve) => {
    stands = resolve;
    if (platformName() === 'web') setTimeout(resolve, GIVE_UP_AFTER_MS);
    else resolve();
  });
  return standing;
}

/** Called by the navigation once it has drawn a screen. */
export function firstScreenStands(): void {
  isDrawn = true;
  if (waits > 0) return;
  void firstScreen();
  stands();
}

/** Called by a screen whose content is still loading. Returns the function that ends the wait. */
export function firstScreenWaits(): () => void {
  waits += 1;
  return () => {
    waits -= 1;
    // The content that replaces a spinner may report a wait of its own.
    idleTask(() => {
      if (isDrawn) firstScreenStands();
    });
  };
}
