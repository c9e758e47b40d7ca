/** The named events of the daemon that runs beside the app: behind the desktop host shell, or embedded in the Android package. */
import { hasEmbeddedAndroidDaemon, listenAndroidLocalDaemonEvent } from './androidHost';
import { subscribeDesktopHost } from './desktopHost';

export type HostEvent = { payload: unknown };

/** Gives the function that ends the listening. */
export type HostEventListen = (
  name: string,
  handler: (event: HostEvent) => void,
) => (() => void) | Promise<() => void>;

export const listenHostEvent: HostEventListen = (name, handler) =>
  hasEmbeddedAndroidDaemon()
    ? listenAndroidLocalDaemonEvent(name, handler)
    : subscribeDesktopHost(name, (payload) => handler({ payload }));
