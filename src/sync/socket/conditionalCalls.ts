/**
 * Caches answers that are requested often and seldom change. The call names the cached copy, and the server sends the answer
 * only if it has changed.
 */
import { isJsonObject } from '@/utils/json';
import { ACTION_ID_META_KEY } from './actionIds';
import { operationName, type RpcAcknowledgement, type RpcCallRecord } from './rpcAnswers';

/** The server can confirm a cached answer. */
export const CONDITIONAL_RPC_CAPABILITY = 'rpc.conditional.v1';

/** The operations whose answers are cached. No server confirms answers yet, so there are none. */
const CONDITIONAL_RPC_METHODS: ReadonlySet<string> = new Set();

type Send = (call: RpcCallRecord) => Promise<RpcAcknowledgement>;

/** The server confirmed another answer than the cached one. */
class ConditionalMismatchError extends Error {
  override name = 'ConditionalMismatchError';
}

export class ConditionalCallCache {
  private readonly answers = new Map<string, RpcAcknowledgement>();

  constructor(private readonly methods = CONDITIONAL_RPC_METHODS) {}

  async ask(call: RpcCallRecord, send: Send): Promise<RpcAcknowledgement> {
    if (!this.methods.has(operationName(call.method))) return send(call);
    const key = keyOf(call);
    try {
      return await this.sendWithEtag(key, call, send);
    } catch (error) {
      if (!(error instanceof ConditionalMismatchError)) throw error;
      this.answers.delete(key);
      return this.sendWithEtag(key, call, send);
    }
  }

  clear(): void {
    this.answers.clear();
  }

  private async sendWithEtag(key: string, call: RpcCallRecord, send: Send): Promise<RpcAcknowledgement> {
    const cached = this.answers.get(key);
    const answer = await send({ ...call, cond: { etag: cached?.etag ?? null } });
    if (answer.notModified) {
      if (cached?.etag === answer.etag && cached) return cached;
      throw new ConditionalMismatchError(`The server confirmed an answer that is not cached: ${call.method}`);
    }
    if (answer.ok && answer.etag) this.answers.set(key, answer);
    return answer;
  }
}

/** All attempts of the same call have the same key. */
function keyOf({ method, params, omit, where }: RpcCallRecord): string {
  const question = isJsonObject(params) ? { ...params, [ACTION_ID_META_KEY]: undefined } : params;
  return JSON.stringify([method, question, omit, where]);
}
