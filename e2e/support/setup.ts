/** Runs before every file of browser tests. */
import { afterEach } from 'vitest';
import { closeWindows, takePageErrors } from './windows';

// A window that stays open goes on rendering and polling beside the tests that follow.
afterEach(async () => {
  await closeWindows();
  const errors = await takePageErrors();
  if (errors.length > 0) throw new Error(`Errors in the page:\n\n${errors.join('\n\n')}`);
});
