/** The named events of the daemon that runs beside the app: behind the desktop host shell, or embedded in the Android package. */
import { hasEmbeddedAndroidDaemon, listenAndroidLocalDaemonEvent } from './androidHost';
import { subscribeDesktopHost } from './desktopHost';

export type LocalDaemonEvent = { payload: unknown };

/** Returns the function that removes the listener. */
export type ListenLocalDaemon = (
  name: string,
  handler: (event: LocalDaemonEvent) => void,
) => (() => void) | Promise<() => void>;

export const listenLocalDaemon: ListenLocalDaemon = (name, handler) =>
  hasEmbeddedAndroidDaemon()
    ? listenAndroidLocalDaemonEvent(name, handler)
    : subscribeDesktopHost(name, (payload) => handler({ payload }));
