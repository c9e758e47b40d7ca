/** Tells of a transcript that could not be loaded: the screens by a code, the developers by a telemetry event. */
import type { ClientEventReport } from '@/track/clientEvents';
import { describeError } from '@/track/redact';
import { errorText } from '@/utils/errorText';
import type { SocketStatus } from '../store/types';

export function relayErrorCode(error: unknown): 'request_timeout' | 'load_failed' {
  return errorText(error).includes('timed out') ? 'request_timeout' : 'load_failed';
}

/** @param owned the load still counted when it failed; otherwise nobody has seen the failure */
export function messageLoadFailureEvent(
  error: unknown,
  phase: 'open' | 'latest' | 'older',
  socketStatus: SocketStatus,
  owned: boolean,
): ClientEventReport {
  return {
    name: 'transcript.load_failed',
    ok: false,
    error: describeError(error),
    props: { phase, socketStatus, owned },
  };
}
