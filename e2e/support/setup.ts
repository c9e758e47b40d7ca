/** Runs before every file of browser tests. */
import { afterEach } from 'vitest';
import { closeWindows, takeUncaughtErrors } from './windows';

// A window that stays open goes on rendering and polling beside the tests that follow.
afterEach(async () => {
  await closeWindows();
  const errors = await takeUncaughtErrors();
  if (errors.length > 0) throw new Error(`Uncaught in the page:\n\n${errors.join('\n\n')}`);
});
