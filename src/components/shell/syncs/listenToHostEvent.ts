import { type DesktopHostEvents, subscribeHostEvent } from '@/platform/desktopHostCommands';

/**
 * Listens to the desktop host until the signal is aborted, even if that happens before the host has confirmed
 * the listener. Resolves once it has.
 */
export async function listenToHostEvent<Name extends keyof DesktopHostEvents>(
  name: Name,
  handler: (payload: DesktopHostEvents[Name]) => void,
  signal: AbortSignal,
): Promise<void> {
  const stop = await subscribeHostEvent(name, (payload) => {
    if (!signal.aborted) handler(payload);
  });
  if (signal.aborted) stop();
  else signal.addEventListener('abort', stop);
}
