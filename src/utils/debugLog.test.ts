/*
 * Fills the log past its limit, then checks its size and its notifications.
 */
import { expect, test } from 'vitest';
import { log } from './debugLog';

test('listeners are notified of new lines and of clearing, and a long log drops its oldest lines', () => {
  let changes = 0;
  const stop = log.onChange(() => {
    changes += 1;
  });
  for (let line = 0; line < 6000; line++) log.log(`line ${line}`);
  expect(log.getLogs().at(-1)).toMatch(/line 5999$/);
  expect(log.getCount()).toBeLessThanOrEqual(5000);
  log.clear();
  stop();
  log.log('unheard');
  // 6000 lines and one clearing make 6001 calls; the line after `stop` is kept but not announced.
  expect([changes, log.getCount()]).toEqual([6001, 1]);
});
