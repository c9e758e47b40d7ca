/**
 * Holds answers that are asked for again and again and seldom change. The call names the copy that is held, and the
 * server sends the answer only if it is another one by now.
 */
import { isJsonObject } from '@/utils/json';
import { ACTION_ID_META_KEY } from './actionIds';
import { operationName, type RpcAcknowledgement, type RpcCallRecord } from './rpcAnswers';

/** The server can confirm a held answer. */
export const CONDITIONAL_RPC_CAPABILITY = 'rpc.conditional.v1';

/** The operations whose answers are held. No server confirms answers yet, so there are none. */
export const CONDITIONAL_RPC_METHODS: ReadonlySet<string> = new Set();

type Send = (call: RpcCallRecord) => Promise<RpcAcknowledgement>;

/** The server confirmed another answer than the one that the app holds. */
export class ConditionalMismatchError extends Error {
  override name = 'ConditionalMismatchError';
}

export class ConditionalCallCache {
  private readonly held = new Map<string, RpcAcknowledgement>();

  constructor(private readonly methods = CONDITIONAL_RPC_METHODS) {}

  async ask(call: RpcCallRecord, send: Send): Promise<RpcAcknowledgement> {
    if (!this.methods.has(operationName(call.method))) return send(call);
    const key = keyOf(call);
    try {
      return await this.askNaming(key, call, send);
    } catch (error) {
      if (!(error instanceof ConditionalMismatchError)) throw error;
      this.held.delete(key);
      return this.askNaming(key, call, send);
    }
  }

  clear(): void {
    this.held.clear();
  }

  private async askNaming(key: string, call: RpcCallRecord, send: Send): Promise<RpcAcknowledgement> {
    const held = this.held.get(key);
    const answer = await send({ ...call, cond: { etag: held?.etag ?? null } });
    if (answer.notModified) {
      if (held?.etag === answer.etag && held) return held;
      throw new ConditionalMismatchError(`The server confirmed an answer that is not held: ${call.method}`);
    }
    if (answer.ok && answer.etag) this.held.set(key, answer);
    return answer;
  }
}

/** The same question has the same key, whichever attempt asks it. */
function keyOf({ method, params, omit, where }: RpcCallRecord): string {
  const question = isJsonObject(params) ? { ...params, [ACTION_ID_META_KEY]: undefined } : params;
  return JSON.stringify([method, question, omit, where]);
}
