/** Reads and saves the credentials in a host's store. Reads are retried, since the host may still be starting. */
import { z } from 'zod';
import { getServerUrl } from '@/sync/server/serverConfig';
import { systemClock } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import { pause } from '@/utils/pause';
import { authHost } from './authHost';
import { authTrace } from './authLog';
import { type AuthCredentials, UNKNOWN_EXPIRY_MS } from './credentials';

const READ_RETRY_PAUSE_MS = 150;

const HostAnswerSchema = z.object({
  accessToken: z.string().min(1),
  refreshToken: z.string().min(1),
  userId: z.string().min(1),
  accessExpiresAtMs: z.number().catch(0),
  refreshExpiresAtMs: z.number().catch(UNKNOWN_EXPIRY_MS),
  machineId: z.string().nullish().catch(null),
  /** The host has tokens without knowing which server issued them. */
  issuerMissing: z.boolean().nullish().catch(null),
});

export type HostRead =
  | { status: 'ok'; credentials: AuthCredentials }
  /** The host has no credentials, or the caller's read has been overtaken. */
  | { status: 'empty' }
  | { status: 'unreachable' };

/** The credentials in a host's answer or event, or null when it lacks a token or the account. */
export function credentialsFromHostRecord(answer: unknown): AuthCredentials | null {
  const { data } = HostAnswerSchema.safeParse(answer);
  if (!data) return null;
  return {
    accessToken: data.accessToken,
    refreshToken: data.refreshToken,
    accessExpiresAt: data.accessExpiresAtMs,
    refreshExpiresAt: data.refreshExpiresAtMs,
    userId: data.userId,
    machineId: data.machineId || undefined,
    token: data.accessToken,
  };
}

export async function readDaemonAuthStore(isCurrent: () => boolean): Promise<HostRead> {
  const host = authHost();
  if (!host) return { status: 'empty' };
  const giveUpAt = systemClock.now() + host.readBudgetMs;
  for (;;) {
    try {
      const answer = await host.read();
      const credentials = credentialsFromHostRecord(answer);
      if (!credentials || !isCurrent()) return { status: 'empty' };
      if (lacksIssuer(answer)) await stampIssuer(credentials, isCurrent);
      return { status: 'ok', credentials };
    } catch (error) {
      if (systemClock.now() + READ_RETRY_PAUSE_MS > giveUpAt) {
        authTrace(`[auth] daemon credential read failed: ${errorText(error)}`);
        return { status: 'unreachable' };
      }
    }
    await pause(READ_RETRY_PAUSE_MS);
  }
}

/** Saves the credentials in the host's store, or clears that store when there are none. */
export async function invokeDaemonAuthStore(
  credentials: AuthCredentials | null,
  isCurrent: () => boolean = () => true,
): Promise<void> {
  const host = authHost();
  if (!credentials) {
    await host?.clear();
  } else if (isCurrent()) {
    await host?.save({
      accessToken: credentials.accessToken,
      refreshToken: credentials.refreshToken,
      userId: credentials.userId,
      accessExpiresAtMs: credentials.accessExpiresAt,
      refreshExpiresAtMs: credentials.refreshExpiresAt,
      machineId: credentials.machineId ?? null,
      serverUrl: getServerUrl(),
    });
  }
}

function lacksIssuer(answer: unknown): boolean {
  return HostAnswerSchema.safeParse(answer).data?.issuerMissing === true;
}

async function stampIssuer(credentials: AuthCredentials, isCurrent: () => boolean): Promise<void> {
  try {
    await invokeDaemonAuthStore(credentials, isCurrent);
    authTrace('[auth] re-stamped daemon issuer from frontend server config', 'info');
  } catch (error) {
    authTrace(`[auth] issuer re-stamp failed: ${errorText(error)}`);
  }
}
