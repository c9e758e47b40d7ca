/*
 * Runs one shared cache through a fixed sequence of calls with a scripted send function, and
 * checks both the answers and the etags that the requests named. The steps build on what earlier
 * ones left in the cache, so their order matters.
 */
import { expect, test, vi } from 'vitest';
import { ConditionalCallCache } from './conditionalCalls';
import type { RpcAcknowledgement, RpcCallRecord } from './rpcAnswers';

const cache = new ConditionalCallCache(new Set(['list']));
const send = vi.fn<(call: RpcCallRecord) => Promise<RpcAcknowledgement>>();
const fresh = (etag: string) => ({ ok: true, result: etag, etag, lastActiveAt: null });
const confirmed = (etag: string) => ({ ...fresh(etag), result: null, notModified: true });

async function ask(method: string, limit: number, ...answers: RpcAcknowledgement[]) {
  send.mockReset();
  for (const answer of answers) send.mockResolvedValueOnce(answer);
  // Each attempt carries an id of its own.
  const params = { limit, 'x-norvo-action-id': String(Math.random()) };
  const { result } = await cache.ask({ method, params }, send);
  // In `named`, null stands for a cacheable call without a cached copy, and undefined for a call
  // that was sent on unchanged, without `cond`.
  return { result, named: send.mock.calls.map(([{ cond }]) => cond?.etag) };
}

test('a cached answer is named, and used when the server confirms it', async () => {
  expect(await ask('m:list', 1, fresh('a'))).toEqual({ result: 'a', named: [null] });
  expect(await ask('m:list', 1, confirmed('a'))).toEqual({ result: 'a', named: ['a'] });
  expect(await ask('m:list', 2, fresh('b'))).toEqual({ result: 'b', named: [null] });
  expect(await ask('m:other', 1, fresh('c'))).toEqual({ result: 'c', named: [undefined] });

  // The cache holds "a", but "x" is confirmed: the entry is dropped and the call is sent once
  // more, now naming nothing.
  expect(await ask('m:list', 1, confirmed('x'), fresh('d'))).toEqual({ result: 'd', named: ['a', null] });
  // A second mismatch in a row is not retried and reaches the caller.
  await expect(ask('m:list', 1, confirmed('x'), confirmed('x'))).rejects.toThrow('not cached: m:list');
  await ask('m:list', 1, fresh('e'));
  cache.clear();
  expect(await ask('m:list', 1, fresh('f'))).toEqual({ result: 'f', named: [null] });
});
