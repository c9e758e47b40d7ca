/*
 * Checks how waits end when a signal aborts or a deadline passes, on a fake clock that moves only
 * when a test advances it. Most waits get an operation that never settles, so that just the abort
 * or the timer can end them. A helper swaps the global controller for one whose signals report no
 * reason, which makes the code fall back on the reason it keeps beside the signal. Clock and
 * globals are restored after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createScopedAbort, raceWithSignal, withDeadline } from './abort';

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** The phones' abort controller takes no reason and its signals carry none. */
function useControllersWithoutReasons(): void {
  // Held before the swap: inside the class the global name would mean the class itself, and
  // constructing it would never end.
  const Complete = AbortController;
  vi.stubGlobal(
    'AbortController',
    class {
      private readonly complete = new Complete();
      /**
       * An own property on the signal hides the platform's getter, which would report a default
       * error after an abort without a reason.
       */
      readonly signal = Object.defineProperty(this.complete.signal, 'reason', { value: undefined });
      abort(): void {
        this.complete.abort();
      }
    },
  );
}

test.each([
  ['with reasons', () => {}],
  ['without reasons', useControllersWithoutReasons],
])('a passed deadline tells its length on platforms %s', async (_platform, prepare) => {
  prepare();
  const { signal } = createScopedAbort(new AbortController().signal, 200);
  const waiting = raceWithSignal(new Promise(() => {}), signal);
  // The timer is due at exactly 200, so advancing by 200 is enough to fire it.
  vi.advanceTimersByTime(200);
  await expect(waiting).rejects.toMatchObject({
    name: 'AbortError',
    message: 'Request timed out after 200ms',
  });
});

test('a parent that aborts without a reason reads as an aborted request', async () => {
  // The parent's signal then shows no reason, so the child aborts with "Request aborted" and not
  // with the default text about a timeout.
  useControllersWithoutReasons();
  const parent = new AbortController();
  const { signal } = createScopedAbort(parent.signal);
  const waiting = raceWithSignal(new Promise(() => {}), signal);
  parent.abort();
  await expect(waiting).rejects.toThrow('Request aborted');
});

test('a cleaned-up scope neither times out nor follows its parent', () => {
  const parent = new AbortController();
  const { signal, cleanup } = createScopedAbort(parent.signal, 200);
  cleanup();
  cleanup();
  parent.abort();
  expect(vi.getTimerCount()).toBe(0);
  expect(signal?.aborted).toBe(false);
});

test('a race that was lost before it began swallows the late failure of the operation', async () => {
  const unhandled = vi.fn();
  process.on('unhandledRejection', unhandled);
  const race = raceWithSignal(Promise.reject(new Error('late')), AbortSignal.abort(new Error('signed out')));
  await expect(race).rejects.toThrow('signed out');
  // setImmediate must be the real one here. Node reports unhandled rejections before its callback
  // runs, so the check below comes late enough.
  vi.useRealTimers();
  await new Promise((resolve) => setImmediate(resolve));
  process.off('unhandledRejection', unhandled);
  expect(unhandled).not.toHaveBeenCalled();
});

test('a missed deadline stands, whatever the operation or its canceller do afterwards', async () => {
  let finish = (_value: string) => {};
  const operation = new Promise<string>((resolve) => {
    finish = resolve;
  });
  // It throws inside the timer's callback, where an uncaught error would surface from advancing
  // the clock.
  const cancel = vi.fn(() => {
    throw new Error('already closed');
  });
  const result = withDeadline(() => operation, 50, 'Machine call', cancel);
  vi.advanceTimersByTime(50);
  // The promise was rejected when the clock reached 50, so this value has no effect.
  finish('late');
  await expect(result).rejects.toThrow('Machine call timed out after 50ms');
  expect(cancel).toHaveBeenCalledOnce();
});

test('an operation in time stops the clock; without a usable deadline there is none', async () => {
  await expect(withDeadline(Promise.resolve('done'), 50)).resolves.toBe('done');
  const pending = new Promise(() => {});
  // Zero and -1 are not above 0, infinity exceeds the longest timer, and NaN fails every
  // comparison; the promise itself is then handed back, without a wrapper.
  for (const deadline of [0, -1, Number.POSITIVE_INFINITY, Number.NaN]) {
    expect(withDeadline(pending, deadline)).toBe(pending);
  }
  expect(vi.getTimerCount()).toBe(0);
});
