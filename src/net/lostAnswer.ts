/** Tells a change whose answer was lost from a request that simply failed. */
import { UnansweredChange } from '@/utils/rpcError';

export type ChangeOptions = {
  /**
   * Nothing differs after a second run, or nobody but the app cares. A lost answer is then an ordinary failure. Requests
   * that only read are so anyway.
   */
  repeatable?: boolean;
};

const READS: ReadonlySet<string> = new Set(['GET', 'HEAD']);

export function isRepeatableRequest({
  method = 'GET',
  repeatable,
}: ChangeOptions & { method?: string }): boolean {
  return repeatable === true || READS.has(method.toUpperCase());
}

/** Settles like the exchange, which has been sent. `signal` is the caller's own, who knows that the answer is not wanted. */
export async function withLostAnswer<Answer>(
  exchange: Promise<Answer>,
  request: ChangeOptions & { method?: string; signal?: AbortSignal | null },
): Promise<Answer> {
  try {
    return await exchange;
  } catch (error) {
    if (isRepeatableRequest(request) || request.signal?.aborted) throw error;
    throw new UnansweredChange(error);
  }
}

/** The same for the response itself. A server that fails at a change may have made it all the same. */
export function withLostResponse(
  exchange: Promise<Response>,
  request: Parameters<typeof withLostAnswer>[1],
): Promise<Response> {
  const answered = exchange.then((response) => {
    if (response.status < 500 || isRepeatableRequest(request)) return response;
    // Cancelling the unread body frees its connection.
    response.body?.cancel().catch(() => {});
    throw new Error(`HTTP ${response.status}`);
  });
  return withLostAnswer(answered, request);
}
