/** How far the desktop host has come with starting its daemon. Elsewhere there is no such status. */
import { z } from 'zod';
import { insideDesktopHost, invokeDesktopHost, subscribeDesktopHost } from '@/platform/desktopHost';
import { errorText } from '@/utils/errorText';
import { optionalNumber, optionalText } from '@/utils/lenient';

export const LOCAL_DAEMON_BOOT_STATUS_EVENT = 'local-daemon:boot-status';

/**
 * Only the phase must be known. Within a known phase, a bad `mode`, `kind` or `detail` is replaced
 * instead of failing the whole status: a failure with an unlisted kind and no detail is read as
 * "socket-never-appeared" with an empty detail.
 */
const DaemonBootSnapshotSchema = z.discriminatedUnion('phase', [
  z.object({ phase: z.literal('starting') }),
  z.object({
    phase: z.literal('ready'),
    mode: z.enum(['spawned', 'attached']).catch('attached'),
    pid: optionalNumber,
  }),
  z.object({
    phase: z.literal('failed'),
    kind: z
      .enum(['binary-not-found', 'spawn-failed', 'socket-never-appeared', 'connect-timeout'])
      .catch('socket-never-appeared'),
    detail: z.string().catch(''),
    logPath: optionalText,
    logTail: optionalText,
  }),
]);

export type DaemonBootSnapshot = z.infer<typeof DaemonBootSnapshotSchema>;

/**
 * Null for a value that doesn't fit the schema, such as one with an unlisted phase.
 */
export function parseDaemonBootSnapshot(value: unknown): DaemonBootSnapshot | null {
  return DaemonBootSnapshotSchema.safeParse(value).data ?? null;
}

export async function readDaemonBootStatus(): Promise<DaemonBootSnapshot | null> {
  try {
    return parseDaemonBootSnapshot(await invokeDesktopHost('get_daemon_boot_status'));
  } catch {
    // Older hosts lack this command.
    return null;
  }
}

export async function retryLocalDaemon(): Promise<DaemonBootSnapshot | null> {
  if (!insideDesktopHost()) return null;
  try {
    return parseDaemonBootSnapshot(await invokeDesktopHost('retry_local_daemon'));
  } catch (error) {
    // A failed call is turned into a snapshot, so callers handle it like a failure that the host
    // reports.
    return { phase: 'failed', kind: 'spawn-failed', detail: errorText(error) };
  }
}

/** Calls the listener with the current status first, unless a later one arrives before it. */
export async function subscribeDaemonBootStatus(
  listener: (snapshot: DaemonBootSnapshot) => void,
): Promise<() => void> {
  let isListening = true;
  let hasUpdate = false;
  const notify = (snapshot: DaemonBootSnapshot | null) => {
    if (snapshot && isListening) listener(snapshot);
  };
  try {
    const end = await subscribeDesktopHost(LOCAL_DAEMON_BOOT_STATUS_EVENT, (payload) => {
      // Set before parsing, so even an event that can't be parsed keeps the older status from
      // being delivered after it.
      hasUpdate = true;
      notify(parseDaemonBootSnapshot(payload));
    });
    // Read only after the subscription stands, so that a change between the two is not missed. It
    // isn't awaited: the caller gets its unsubscribe function without waiting for the status.
    void readDaemonBootStatus().then((snapshot) => {
      if (!hasUpdate) notify(snapshot);
    });
    return () => {
      // The flag lets `end` run only once, and also silences a status read that is still under
      // way.
      if (isListening) end();
      isListening = false;
    };
  } catch {
    // Without a subscription the status isn't read either, and the listener is never called.
    return () => {};
  }
}
