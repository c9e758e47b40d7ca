/**
 * Runs before every file of browser tests. An error in the page fails the test. A failure leaves screenshots in
 * dist/reports/screenshots/, and what stood on the pages in the log.
 */
import { afterEach } from 'vitest';
import { closeWindows, describeWindows, takePageErrors } from './windows';

// An open window would go on rendering and polling during the following tests.
afterEach(async ({ task }) => {
  if (task.result?.state === 'fail') console.log(`${task.name}\n${await describeWindows()}`);
  await closeWindows();
  const errors = await takePageErrors();
  if (errors.length > 0) throw new Error(`Errors in the page:\n\n${errors.join('\n\n')}`);
});
