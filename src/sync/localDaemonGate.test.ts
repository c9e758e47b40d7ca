/*
 * Checks the wait for the daemon beside the app, and the reading, following and retrying of its
 * boot status, against a faked desktop or Android host. The mocks look at the shared `device` on
 * each call, so a test picks its platform by filling one of the two fields; with both null there
 * is no daemon. `send` keeps the handler of the latest default desktop subscription and plays the
 * host's events, while `end` counts the unsubscriptions on both platforms. Timers are faked before
 * each test, so an hour of waiting costs no real time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { isAwaitingLocalDaemon, waitForLocalDaemon } from './localDaemonGate';
import {
  parseDaemonBootSnapshot,
  retryLocalDaemon,
  subscribeDaemonBootStatus,
} from './socket/daemonBootStatus';

type Listen = (handler: (payload: unknown) => void) => Promise<() => void>;

const device = vi.hoisted(() => ({
  desktop: null as { listen: Listen; invoke: (command: string) => unknown } | null,
  android: null as { isConnected: () => Promise<boolean> } | null,
}));

vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => device.desktop !== null,
  // Being async, it turns what `invoke` throws into a rejection, which is how callers expect a
  // failed command.
  invokeDesktopHost: async (command: string) => device.desktop?.invoke(command),
  subscribeDesktopHost: async (_event: string, handler: (payload: unknown) => void) =>
    device.desktop?.listen(handler),
}));

/**
 * Needs no hoisting like `device`, because the mocks' functions read it when they are called, not
 * when they are defined.
 */
const end = vi.fn();

vi.mock('@/platform/androidHost', () => ({
  hasEmbeddedAndroidDaemon: () => device.android !== null,
  isAndroidLocalDaemonConnected: () => device.android?.isConnected(),
  listenAndroidLocalDaemonEvent: () => end,
}));

let send: (payload: unknown) => void;

/** A host whose commands answer like this; the others fail as on a host that lacks them. */
function useDesktop(answers: Record<string, unknown>, listen?: Listen): void {
  device.desktop = {
    listen:
      listen ??
      (async (handler) => {
        send = handler;
        return end;
      }),
    invoke: (command) => {
      // The text must contain the command's name: `waitForLocalDaemon` looks for it in the error
      // to tell a host without the command from one whose command failed.
      if (!Object.hasOwn(answers, command)) throw `command ${command} not found`;
      return answers[command];
    },
  };
}

beforeEach(() => {
  vi.useFakeTimers();
  device.desktop = null;
  device.android = null;
  end.mockReset();
});

afterEach(() => {
  vi.useRealTimers();
});

/** Whether the wait is over, with everything settled that needs no time. */
async function isOver(wait: Promise<void>): Promise<boolean> {
  let over = false;
  // Adds one more callback and leaves the wait as it is, so a test can ask about the same wait
  // repeatedly.
  void wait.then(() => {
    over = true;
  });
  // Advancing by 0 ms also lets the pending promise callbacks run; without it, even a finished
  // wait would still look open.
  await vi.advanceTimersByTimeAsync(0);
  return over;
}

test('without a daemon there is nothing to wait for', async () => {
  expect(await isOver(waitForLocalDaemon())).toBe(true);
});

// In the second case the connected command is missing, so the gate falls back to
// `norvo_host_ipc_info`, where any answer counts, even an empty object. Both cases finish through
// the check after subscribing, so the subscription must still be ended once.
test.each([
  ['a daemon that is connected already', { norvo_local_daemon_connected: true }],
  ['an older host whose daemon answers', { norvo_host_ipc_info: {} }],
])('%s is not waited for', async (_case, answers) => {
  useDesktop(answers);
  expect(await isOver(waitForLocalDaemon())).toBe(true);
  expect(end).toHaveBeenCalledOnce();
});

test('a desktop waits for the ready event as long as it takes', async () => {
  useDesktop({ norvo_local_daemon_connected: false });
  const wait = waitForLocalDaemon();
  // An hour without an event: no `timeoutMs` means 0, for which the gate sets no timer at all.
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(await isOver(wait)).toBe(false);
  send(null);
  expect(await isOver(wait)).toBe(true);
  expect(end).toHaveBeenCalledOnce();
  expect(vi.getTimerCount()).toBe(0);
});

test('a given time ends the wait, and the subscription as soon as it exists', async () => {
  // Replaced by the promise's `resolve` as soon as the gate subscribes, so the test decides when
  // the host confirms the listener.
  let confirm = (_end: () => void) => {};
  useDesktop(
    { norvo_local_daemon_connected: false },
    () =>
      new Promise((resolve) => {
        confirm = resolve;
      }),
  );
  const wait = waitForLocalDaemon({ timeoutMs: 100 });
  await vi.advanceTimersByTimeAsync(100);
  expect(await isOver(wait)).toBe(true);
  // The host confirms after the wait has timed out. The gate has left a callback on the
  // subscription, which now ends it, so that no listener stays behind.
  confirm(end);
  await vi.advanceTimersByTimeAsync(0);
  expect(end).toHaveBeenCalledOnce();
});

test('a host that refuses the listener does not hold up the start for ever', async () => {
  // The check for a connected daemon comes after the subscription and is skipped here; it is the
  // rejection itself that ends the wait.
  useDesktop({}, () => Promise.reject(new Error('not allowed')));
  expect(await isOver(waitForLocalDaemon())).toBe(true);
});

test('the host inside the Android package is waited for 15 seconds at most', async () => {
  device.android = { isConnected: async () => false };
  const wait = waitForLocalDaemon();
  // One millisecond short of the limit: 14,999 leaves the wait open, and the 1 that follows makes
  // 15,000 and ends it.
  await vi.advanceTimersByTimeAsync(14_999);
  expect(await isOver(wait)).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(await isOver(wait)).toBe(true);
  expect(end).toHaveBeenCalledOnce();
});

test('a daemon is awaited until it has reported which machine this is', () => {
  expect(isAwaitingLocalDaemon({ hasLocalDaemon: true, localMachineId: null })).toBe(true);
  expect(isAwaitingLocalDaemon({ hasLocalDaemon: true, localMachineId: 'here' })).toBe(false);
  expect(isAwaitingLocalDaemon({ hasLocalDaemon: false, localMachineId: null })).toBe(false);
});

// Each pair is a raw value and what is read from it. Unknown fields and those of a wrong type,
// such as the pid "7", are dropped. An unknown mode becomes "attached", an unknown kind
// "socket-never-appeared", and a missing detail an empty string. An unknown phase or a value that
// is no object gives null.
test.each([
  [{ phase: 'starting', more: 1 }, { phase: 'starting' }],
  [
    { phase: 'ready', mode: 'x', pid: '7' },
    { phase: 'ready', mode: 'attached' },
  ],
  [
    { phase: 'ready', mode: 'spawned', pid: 7 },
    { phase: 'ready', mode: 'spawned', pid: 7 },
  ],
  [
    { phase: 'failed', kind: 'x', logPath: '/log', logTail: 1 },
    { phase: 'failed', kind: 'socket-never-appeared', detail: '', logPath: '/log' },
  ],
  [{ phase: 'x' }, null],
  ['starting', null],
])('boot status %j', (value, snapshot) => {
  expect(parseDaemonBootSnapshot(value)).toEqual(snapshot);
});

test('the current boot status comes first, and never after a later one', async () => {
  useDesktop({ get_daemon_boot_status: { phase: 'starting' } });
  const phases: unknown[] = [];
  const stop = await subscribeDaemonBootStatus(({ phase }) => phases.push(phase));
  await vi.advanceTimersByTimeAsync(0);
  // Has no readable phase, so the subscriber isn't called.
  send({ phase: 'unreadable' });
  send({ phase: 'ready' });
  stop();
  // Stopping twice must end the host's subscription once.
  stop();
  // `send` still holds the old handler, so this plays an event that arrives after the stop; it
  // must not reach the subscriber.
  send({ phase: 'failed' });
  expect(phases).toEqual(['starting', 'ready']);
  expect(end).toHaveBeenCalledOnce();

  const overtaken: unknown[] = [];
  await subscribeDaemonBootStatus(({ phase }) => overtaken.push(phase));
  // Arrives before the answer to `get_daemon_boot_status` has been handled. That answer,
  // "starting", is older by then and must be dropped.
  send({ phase: 'ready' });
  await vi.advanceTimersByTimeAsync(0);
  expect(overtaken).toEqual(['ready']);
});

test('a restart that the host refuses is a failed start', async () => {
  // Without a desktop host there is nothing to restart, which gives null and not a failure.
  expect(await retryLocalDaemon()).toBeNull();
  useDesktop({});
  expect(await retryLocalDaemon()).toEqual({
    phase: 'failed',
    kind: 'spawn-failed',
    detail: 'command retry_local_daemon not found',
  });
});
