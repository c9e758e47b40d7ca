/**
 * Reports that a transcript could not be loaded: to the screens with a code, to the developers with a telemetry event.
 */
import type { ClientEventReport } from '@/track/clientEvents';
import { describeError } from '@/track/redact';
import { rpcErrorKind } from '@/utils/rpcError';
import type { SocketStatus } from '../store/types';

export function relayErrorCode(error: unknown): 'request_timeout' | 'load_failed' {
  return rpcErrorKind(error) === 'timeout' ? 'request_timeout' : 'load_failed';
}

/** @param owned the load was still current when it failed; otherwise the failure was not shown */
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
