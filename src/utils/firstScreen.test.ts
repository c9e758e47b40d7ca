// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';

vi.mock('@/platform/runningApp', () => ({ platformName: () => 'web' }));

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'requestIdleCallback'] });
  vi.resetModules();
  return () => vi.useRealTimers();
});

async function start() {
  const { firstScreen, firstScreenStands, firstScreenWaits } = await import('./firstScreen');
  const stands = vi.fn();
  void firstScreen().then(stands);
  const hasCome = async () => {
    await vi.advanceTimersByTimeAsync(100);
    return stands.mock.calls.length > 0;
  };
  return { firstScreenStands, firstScreenWaits, hasCome };
}

test('a screen without a wait is complete at once', async () => {
  const { firstScreenStands, hasCome } = await start();
  expect(await hasCome()).toBe(false);
  firstScreenStands();
  expect(await hasCome()).toBe(true);
});

test('a screen with loading content is complete once that has come, even if one spinner follows another', async () => {
  const { firstScreenStands, firstScreenWaits, hasCome } = await start();
  const endFirst = firstScreenWaits();
  firstScreenStands();
  expect(await hasCome()).toBe(false);
  endFirst();
  const endSecond = firstScreenWaits();
  expect(await hasCome()).toBe(false);
  endSecond();
  expect(await hasCome()).toBe(true);
});
