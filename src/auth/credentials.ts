/** The signed-in user's tokens: as the server sends them and as the app stores them. */
import { z } from 'zod';
import { optionalText } from '@/utils/lenient';

/** The latest valid date. It stands for an unknown expiry, which only the server can check. */
export const UNKNOWN_EXPIRY_MS = 8.64e15;

/** How the failure begins when credentials can't be stored. */
export const NOT_STORED = 'Failed to persist credentials';

/** Whether a sign-in failed because the browser or the device refuses to store anything. */
export function isStorageRefusal(failure: unknown): boolean {
  return failure instanceof Error && failure.message.startsWith(NOT_STORED);
}

/** The answer of the server's sign-in and renewal endpoints. Lifetimes are in seconds. */
export const AuthTokensSchema = z.object({
  accessToken: z.string().min(1),
  refreshToken: z.string().min(1),
  // Tokens without readable lifetimes still count: the access token is then renewed before its next use.
  expiresIn: z.number().catch(0),
  refreshExpiresIn: z.number().catch(Number.POSITIVE_INFINITY),
  userId: z.string().catch(''),
  machineId: optionalText,
});

export type AuthTokens = z.infer<typeof AuthTokensSchema>;

export const AuthCredentialsSchema = z
  .object({
    accessToken: z.string().min(1),
    refreshToken: z.string().min(1),
    /** In epoch ms, like `refreshExpiresAt`. */
    accessExpiresAt: z.number().catch(0),
    refreshExpiresAt: z.number().catch(UNKNOWN_EXPIRY_MS),
    userId: z.string().catch(''),
    /** The client installation that the tokens were issued to; renewals name it. */
    machineId: optionalText,
  })
  .transform((record) => ({ ...record, token: record.accessToken }));

/** `token` always equals `accessToken`. */
export type AuthCredentials = z.infer<typeof AuthCredentialsSchema>;

export function credentialsFromAuthResponse(
  tokens: AuthTokens,
  { nowMs = Date.now(), machineId = tokens.machineId }: { nowMs?: number; machineId?: string } = {},
): AuthCredentials {
  return {
    accessToken: tokens.accessToken,
    refreshToken: tokens.refreshToken,
    accessExpiresAt: nowMs + tokens.expiresIn * 1000,
    refreshExpiresAt: Math.min(nowMs + tokens.refreshExpiresIn * 1000, UNKNOWN_EXPIRY_MS),
    userId: tokens.userId,
    machineId,
    token: tokens.accessToken,
  };
}

/** A renewal belongs to the same account and installation, whatever the answer leaves out. */
export function rotateCredentials(
  previous: AuthCredentials,
  tokens: AuthTokens,
  nowMs?: number,
): AuthCredentials {
  const renewed = credentialsFromAuthResponse(tokens, { nowMs, machineId: previous.machineId });
  return { ...renewed, userId: renewed.userId || previous.userId };
}

export function accessRemainingMs(credentials: AuthCredentials, now = Date.now()): number {
  return Math.max(0, credentials.accessExpiresAt - now);
}
