/** What a machine's page shows of its sessions and its daemon. */
import { z } from 'zod';
import { shouldShowThreadInHistory } from '@/sync/session/threadSurface';
import type { Machine, Session } from '@/sync/store/types';
import { optionalNumber, optionalText } from '@/utils/lenient';

const RECENT_SESSIONS = 5;

const HostStateSchema = z
  .object({
    pid: optionalNumber,
    httpPort: optionalNumber,
    startTime: optionalNumber,
    startedWithCliVersion: optionalText,
  })
  .catch({});

export type HostState = z.infer<typeof HostStateSchema>;

export function readHostState({ hostState }: Pick<Machine, 'hostState'>): HostState {
  return HostStateSchema.parse(hostState);
}

/**
 * Returns the sessions in which the user has written most recently. Sessions that an agent has started itself
 * are left out.
 */
export function machineRecentSessions(
  sessions: readonly Session[],
  machineId: string,
  limit = RECENT_SESSIONS,
): Session[] {
  const activityAt = ({ lastUserMessageAt, updatedAt }: Session) => lastUserMessageAt ?? updatedAt;
  return sessions
    .filter((session) => session.metadata?.machineId === machineId && shouldShowThreadInHistory(session))
    .sort((a, b) => activityAt(b) - activityAt(a))
    .slice(0, limit);
}

/** Returns the folders in which sessions have run on the machine. */
export function machineKnownPaths(sessions: readonly Session[], machineId: string): string[] {
  const paths = sessions.flatMap(({ metadata }) =>
    metadata?.machineId === machineId && metadata.path ? [metadata.path] : [],
  );
  return [...new Set(paths)].sort();
}

/** These texts are the same in every language. */
export function machineLiveness(
  { metadata }: Pick<Machine, 'metadata'>,
  isReachable: boolean,
): 'likely alive' | 'stopped' {
  return isReachable && metadata?.daemonLastKnownStatus !== 'shutting-down' ? 'likely alive' : 'stopped';
}
