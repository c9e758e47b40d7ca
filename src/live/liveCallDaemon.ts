/** Starts and ends a call on the machine that serves it. */
import { z } from 'zod';
import { apiSocket } from '@/sync/apiSocket';
import { readAnswer } from '@/sync/ops/envelope';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import { lenient, optionalText } from '@/utils/lenient';
import { pause } from '@/utils/pause';
import { isTransientSocketFailure, refusalError } from '@/utils/rpcError';
import { frontendLog } from '@/utils/tauri';
import { callLive, type LiveRoute, liveRoute } from './liveRoute';

const START_ATTEMPTS = 3;
const RETRY_STEP_MS = 400;
const FIRST_PREFLIGHT_MS = 8000;
const LATER_PREFLIGHT_MS = 3000;

const StartedCallSchema = z
  .object({
    callId: optionalText,
    sessionId: optionalText,
    rtc: lenient(z.object({ url: z.string().min(1), token: z.string().min(1) })),
  })
  .catch({});

type StartedCall = z.infer<typeof StartedCallSchema> & { callId: string };

/** Fails with a text for the user. An aborted signal stops further attempts. */
export async function startLiveCall(
  route: LiveRoute,
  contactId: string,
  extra: Readonly<Record<string, unknown>>,
  signal: AbortSignal,
): Promise<StartedCall> {
  // The machine knows by the token that a repeated request means the same call.
  const params = { contactId, transport: 'rtc', dialToken: createDialToken(), ...extra };
  const answer = readAnswer(await sendStart(route, params, signal));
  const { callId, ...call } = StartedCallSchema.parse(answer.data);
  if (answer.success === true && callId) return { callId, ...call };
  const refusal = answer.error || t('i18nLive.callEstablishFailed');
  frontendLog(`[live-dial] stage=daemon-refused: ${refusal}`, 'warn');
  throw refusalError(refusal);
}

async function sendStart(
  route: LiveRoute,
  params: Readonly<Record<string, unknown>>,
  signal: AbortSignal,
): Promise<unknown> {
  for (let attempt = 1; ; attempt++) {
    if (signal.aborted) throw new Error(t('i18nLive.callCancelled'));
    if (route.target !== 'local') {
      await apiSocket
        .ensureTransport('live-dial', attempt === 1 ? FIRST_PREFLIGHT_MS : LATER_PREFLIGHT_MS)
        .catch((error) => frontendLog(`[live-dial] stage=daemon-rpc preflight: ${errorText(error)}`, 'warn'));
    }
    try {
      return await callLive(route, 'live-call-start', params);
    } catch (error) {
      // The machine may have started the call all the same.
      const isLost = isTransientSocketFailure(error);
      const suffix = isLost ? ' (ack lost, will retry)' : '';
      frontendLog(
        `[live-dial] stage=daemon-rpc attempt ${attempt}/${START_ATTEMPTS} failed${suffix}: ${errorText(error)}`,
        'warn',
      );
      if (!isLost) throw error;
      if (attempt === START_ATTEMPTS) throw new Error(t('i18nLive.daemonUnreachable'));
      await pause(RETRY_STEP_MS * attempt, signal);
    }
  }
}

const EndedCallSchema = z.object({ data: z.object({ endedReason: z.string() }) });

/** Never rejects. Resolves to the reason for which the call had already ended, if the machine gives one. */
export async function hangupLiveCall(machineId: string | null, callId: string): Promise<string | null> {
  try {
    const answer = await callLive(liveRoute(machineId), 'live-call-hangup', { callId });
    return EndedCallSchema.safeParse(answer).data?.data.endedReason ?? null;
  } catch (error) {
    frontendLog(`[live-rtc] hangup rpc failed: ${errorText(error)}`, 'warn');
    return null;
  }
}

const createDialToken = () => `dial-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;
