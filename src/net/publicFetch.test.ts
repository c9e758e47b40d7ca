/*
 * Follows one deadline from the sending of a request to the end of its body. The first test talks
 * to a real local server that stalls halfway; the others replace the global fetch and count the
 * pending timers to see whether the deadline is still armed. Reading the body, having none, or
 * failing to get a response must each leave the count at zero.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { publicFetch, publicJson } from './publicFetch';

beforeEach(() => {
  // Just the pair that the deadline uses is faked, so the exchange with the local server keeps
  // real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});

afterEach(() => {
  vi.useRealTimers();
});

test('the deadline cuts off a body that stalls after its headers', async () => {
  // The response is never ended, so reading its body would wait without limit.
  const server = createServer((_request, response) => response.writeHead(200).write('{"half":'));
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;

  const response = await publicFetch(`http://127.0.0.1:${port}/`, { timeoutMs: 100 });
  // The read is under way before the clock moves, so the abort meets it in the middle.
  const body = response.json();
  vi.advanceTimersByTime(100);
  await expect(body).rejects.toThrow('Request timed out after 100ms');

  // Closing waits for open connections, and the stalled one might still be among them.
  server.closeAllConnections();
  await new Promise((resolve) => server.close(resolve));
});

describe('with a prepared answer', () => {
  const send = vi.fn<typeof fetch>();

  beforeEach(() => {
    vi.stubGlobal('fetch', send);
    // A body can be read once, so each call gets a new response.
    send.mockReset().mockImplementation(async () => new Response('{"ok":true}', { status: 404 }));
  });

  afterEach(() => {
    vi.unstubAllGlobals();
  });

  test('the deadline stays armed until the body is read, also through a clone', async () => {
    const response = await publicFetch('https://server.test/', { method: 'POST' });
    expect(send.mock.lastCall?.[1]).toMatchObject({ method: 'POST', signal: expect.any(AbortSignal) });
    expect(send.mock.lastCall?.[1]).not.toHaveProperty('timeoutMs');

    await expect(response.clone().text()).resolves.toBe('{"ok":true}');
    // The clone is bound with a release that does nothing: reading it leaves the timer to the
    // original, whose own read then clears it.
    expect(vi.getTimerCount()).toBe(1);
    await expect(response.json()).resolves.toEqual({ ok: true });
    expect(vi.getTimerCount()).toBe(0);
  });

  test('a body read after the default deadline fails with it', async () => {
    const response = await publicFetch('https://server.test/');
    // The headers have come, but nobody has read the body. The later read finds the signal aborted
    // and fails with the reason kept for it.
    vi.advanceTimersByTime(15_000);
    await expect(response.text()).rejects.toThrow('Request timed out after 15000ms');
  });

  test('an answer without a body and a failed request release the deadline at once', async () => {
    // No read will ever follow a 204 to release the timer, so it is released when the response
    // arrives.
    send.mockResolvedValueOnce(new Response(null, { status: 204 }));
    await publicFetch('https://server.test/');
    expect(vi.getTimerCount()).toBe(0);

    send.mockRejectedValueOnce(new TypeError('offline'));
    await expect(publicFetch('https://server.test/')).rejects.toThrow('offline');
    expect(vi.getTimerCount()).toBe(0);
  });

  // With neither a deadline nor a caller's signal there is nothing to abort, so the request goes
  // out without a signal.
  test.each([0, null])('a deadline of %s means none', async (timeoutMs) => {
    await publicFetch('https://server.test/', { timeoutMs });
    expect(vi.getTimerCount()).toBe(0);
    expect(send.mock.lastCall?.[1]).not.toHaveProperty('signal');
  });

  // A reason that is an Error is passed on as it is; the string is replaced by the default abort
  // error.
  test.each([
    [new Error('signed out'), 'signed out'],
    ['no error', 'Request timed out'],
  ])('a caller that has already aborted sends nothing (%s)', async (reason, message) => {
    const signal = AbortSignal.abort(reason);
    await expect(publicFetch('https://server.test/', { signal })).rejects.toThrow(message);
    expect(send).not.toHaveBeenCalled();
  });

  test('JSON comes with the response, whatever its status', async () => {
    const { response, data } = await publicJson('https://server.test/');
    expect([response.status, response.ok, data]).toEqual([404, false, { ok: true }]);
  });
});
