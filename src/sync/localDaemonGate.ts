/** Makes the app's start wait for the daemon beside it. */
import {
  hasEmbeddedAndroidDaemon,
  isAndroidLocalDaemonConnected,
  listenAndroidLocalDaemonEvent,
} from '@/platform/androidHost';
import { insideDesktopHost, invokeDesktopHost, subscribeDesktopHost } from '@/platform/desktopHost';
import { errorText } from '@/utils/errorText';

export const ANDROID_DAEMON_GATE_TIMEOUT_MS = 15_000;
export const LOCAL_DAEMON_READY_EVENT = 'local-daemon:subscriber-ready';

const CONNECTED_COMMAND = 'norvo_local_daemon_connected';

/** Never rejects. On a desktop it waits without a limit, unless one is given. */
export async function waitForLocalDaemon({ timeoutMs }: { timeoutMs?: number } = {}): Promise<void> {
  if (insideDesktopHost()) {
    await waitUntilReady(
      (ready) => subscribeDesktopHost(LOCAL_DAEMON_READY_EVENT, ready),
      isDesktopDaemonConnected,
      timeoutMs,
    );
  } else if (hasEmbeddedAndroidDaemon()) {
    await waitUntilReady(
      async (ready) => listenAndroidLocalDaemonEvent(LOCAL_DAEMON_READY_EVENT, ready),
      isAndroidLocalDaemonConnected,
      timeoutMs ?? ANDROID_DAEMON_GATE_TIMEOUT_MS,
    );
  }
}

/** There is a daemon beside the app, but it has not reported yet which machine this is. */
export function isAwaitingLocalDaemon({
  hasLocalDaemon,
  localMachineId,
}: {
  hasLocalDaemon: boolean;
  localMachineId: string | null | undefined;
}): boolean {
  return hasLocalDaemon && !localMachineId;
}

/** Subscribes first and checks then, so that a daemon which gets ready in between is not missed. */
async function waitUntilReady(
  subscribe: (ready: () => void) => Promise<() => void>,
  isReady: () => Promise<boolean>,
  timeoutMs = 0,
): Promise<void> {
  let ready = () => {};
  const readiness = new Promise<void>((resolve) => {
    ready = resolve;
  });
  const timer = timeoutMs > 0 ? setTimeout(ready, timeoutMs) : undefined;
  const subscription = subscribe(ready);
  subscription
    .then(isReady)
    .then((isReadyAlready) => {
      if (isReadyAlready) ready();
    })
    // Without a subscription, the daemon's readiness would never be noticed.
    .catch(ready);
  await readiness;
  clearTimeout(timer);
  subscription.then((end) => end()).catch(() => {});
}

async function isDesktopDaemonConnected(): Promise<boolean> {
  try {
    return (await invokeDesktopHost(CONNECTED_COMMAND)) === true;
  } catch (error) {
    if (!errorText(error).includes(CONNECTED_COMMAND)) return false;
    // An older host without the command: this one needs the daemon to answer.
    return invokeDesktopHost('norvo_host_ipc_info', {}).then(
      () => true,
      () => false,
    );
  }
}
