// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';

afterEach(() => void vi.useRealTimers());

test('the numbers of layouts rise over a restart of the window, though the clock was set back', async () => {
  const openWindow = () => {
    // After the reset `layoutSeq` starts at zero again, so the second window can exceed the first
    // number only through the stored one.
    vi.resetModules();
    return import('./paneGeometry');
  };
  const last = (await openWindow()).nextCefPaneLayoutSeq();
  vi.setSystemTime(Date.now() - 3_600_000);
  expect((await openWindow()).nextCefPaneLayoutSeq()).toBeGreaterThan(last);
});
