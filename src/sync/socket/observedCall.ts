/** Runs one attempt of a call and reports how it went to the flight recorder. */
import { errorText } from '@/utils/errorText';
import { notifyTransportRpcObservation, type TransportRpcObservation } from './clientFlightRecorder';
import { estimateJsonPayloadBytes } from './payloadBytes';

type Attempt = Pick<
  TransportRpcObservation,
  'actionId' | 'transport' | 'kind' | 'scopeId' | 'method' | 'rawParams'
> & {
  /** What is sent. */
  request: unknown;
};

export async function observedCall<Answer>(
  { request, ...attempt }: Attempt,
  run: () => Promise<Answer>,
): Promise<Answer> {
  const reqBytes = estimateJsonPayloadBytes(request);
  const startedAt = Date.now();
  const report = (outcome: Pick<TransportRpcObservation, 'ok' | 'respBytes' | 'errorCode'>) =>
    notifyTransportRpcObservation({ ...attempt, reqBytes, durationMs: Date.now() - startedAt, ...outcome });
  const answer = await run().catch((error: unknown) => {
    const errorCode = error instanceof Error ? `${error.name}: ${errorText(error)}` : errorText(error);
    report({ ok: false, respBytes: 0, errorCode });
    throw error;
  });
  report({ ok: true, respBytes: estimateJsonPayloadBytes(answer) });
  return answer;
}
