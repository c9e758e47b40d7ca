/** Sessions in which a machine's daemon shows its screen and takes input for it. */
import { z } from 'zod';
import { refusalError } from '@/utils/rpcError';
import { askMachine, type MachineAnswer, throwIfRefused } from './envelope';

export type RemoteControlMode = 'control' | 'view';

export type RemoteControlStartOptions = {
  mode?: RemoteControlMode;
  /** How long the session may last, in whole seconds. */
  ttlSecs?: number;
  /** A tab of the machine's browser, in place of the whole screen. */
  targetId?: string | null;
  /** The browser that holds the tab. */
  browserSessionId?: string | null;
};

/** The viewer's token lets anybody see the screen: it is kept in memory alone, and in no log. */
const RemoteControlSessionSchema = z.object({
  livekitUrl: z.string().min(1),
  viewerToken: z.string().min(1),
  /** The mode that the daemon grants, which may allow less than the requested one. */
  mode: z.enum(['control', 'view']).catch('view'),
  sessionId: z.string().optional().catch(undefined),
});

export type RemoteControlSession = z.infer<typeof RemoteControlSessionSchema>;

export async function remoteControlStart(
  machineId: string,
  { mode, ttlSecs, targetId, browserSessionId }: RemoteControlStartOptions = {},
): Promise<RemoteControlSession> {
  const answer = await askMachine(machineId, 'remote-control-start', {
    mode: mode || undefined,
    ttlSecs: ttlSecs || undefined,
    targetId: targetId || undefined,
    browserSessionId: (targetId && browserSessionId) || undefined,
  });
  const session = RemoteControlSessionSchema.safeParse(throwIfRefused(answer, 'remote-control-start failed'));
  if (!session.success) throw refusalError(answer.error || 'The machine gave no room to join');
  return session.data;
}

export function remoteControlStatus(machineId: string): Promise<MachineAnswer> {
  return askMachine(machineId, 'remote-control-status');
}

export function remoteControlStop(machineId: string, sessionId?: string): Promise<MachineAnswer> {
  return askMachine(machineId, 'remote-control-stop', { sessionId: sessionId || undefined });
}
