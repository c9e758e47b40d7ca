/** Registers this device for push notifications, and reports the outcome of calls that were announced on it. */
import { z } from 'zod';
import { requireServerUrl } from '../server/serverConfig';
import { askServer } from './askServer';
import { authedFetch } from './authedFetch';

const AnswerSchema = z.object({ success: z.literal(true) });

/** The token that this run of the app has registered. */
let registeredToken: string | null = null;

export async function registerPushToken(token: string): Promise<void> {
  requireServerUrl();
  await askServer('/v1/push-tokens', {
    repeatable: true,
    failure: 'Failed to register push token',
    body: { token },
    read: (answer) => {
      if (!AnswerSchema.safeParse(answer).success) throw new Error('Failed to register push token');
    },
  });
  registeredToken = token;
}

/** A token that the server no longer knows counts as revoked. */
export async function revokePushToken(): Promise<void> {
  if (!registeredToken) return;
  const url = `${requireServerUrl()}/v1/push-tokens/${encodeURIComponent(registeredToken)}`;
  const { ok, status } = await authedFetch(url, { method: 'DELETE' });
  if (!ok && status !== 404) throw new Error(`Failed to revoke push token: ${status}`);
}

/** Never fails: the call itself doesn't depend on it. */
export async function reportLiveCallState(
  callUuid: string,
  action: 'answered' | 'declined' | 'missed',
): Promise<void> {
  try {
    await authedFetch(`${requireServerUrl()}/v1/push/live-call-state`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ callUuid, action }),
    });
  } catch {
    // Not retried, since the call would be over by then.
  }
}
