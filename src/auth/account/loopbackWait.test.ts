/*
 * Tests the wait for the browser's return against a mocked desktop host. The stream mock plays the
 * listener: it reports a port and then ends as the test decides, while the invoke mock records
 * which ports are closed. The cases cover the failures before the port is known, during the wait
 * and at the opening of the browser.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { waitForLoopbackOAuthCallback } from './loopbackWait';

const host = vi.hoisted(() => ({ stream: vi.fn(), invoke: vi.fn(async () => null) }));
vi.mock('@/platform/desktopHost', () => ({ streamDesktopHost: host.stream, invokeDesktopHost: host.invoke }));

function listenOn(port: number, end: () => Promise<string>) {
  host.stream.mockImplementation((_command, _args, onEvent) => {
    // The event has to come after the mock has returned. The listener's callback reads the
    // constant that holds the returned promise, which a synchronous event would find
    // uninitialized.
    queueMicrotask(() => onEvent({ port }));
    return end();
  });
}
const never = () => new Promise<never>(() => {});

// Clearing forgets the calls but keeps the implementations, so closing a port still returns a
// promise to catch.
beforeEach(() => vi.clearAllMocks());

test('a host without a listener fails the start, and no browser opens', async () => {
  host.stream.mockRejectedValue('Command not found');
  const open = vi.fn();
  await expect(waitForLoopbackOAuthCallback(open)).rejects.toThrow(
    'The sign-in could not start: Command not found',
  );
  expect(open).not.toHaveBeenCalled();
});

test('a wait that times out has an error of its own', async () => {
  let timeOut = () => {};
  listenOn(
    4711,
    () =>
      new Promise((_, reject) => {
        timeOut = () => reject('Loopback Listener Timed Out');
      }),
  );
  // Opening the browser sets off the timeout. By then the listener's promise exists and has
  // replaced the empty `timeOut`.
  await expect(waitForLoopbackOAuthCallback(async () => timeOut())).rejects.toMatchObject({
    key: 'callbackTimeout',
  });
});

test('the port is closed when the browser does not open, and when the user gives up before it could', async () => {
  listenOn(4711, never);
  const open = vi.fn().mockRejectedValue(new Error('No browser'));
  await expect(waitForLoopbackOAuthCallback(open)).rejects.toThrow('No browser');

  listenOn(4712, never);
  await expect(waitForLoopbackOAuthCallback(open, AbortSignal.abort())).rejects.toMatchObject({
    key: 'loginCancelled',
  });
  // The second wait had its port, 4712, but was aborted beforehand, so only the first reached the
  // browser. Both ports are closed.
  expect(open.mock.calls).toEqual([['http://127.0.0.1:4711/callback']]);
  expect(host.invoke.mock.calls).toEqual([4711, 4712].map((port) => ['oauth_loopback_close', { port }]));
});
