/*
 * Checks which failed balance requests are sent again: a 403 reaches the caller after a single
 * request, a 502 only after four.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setServerUrl } from '../server/serverConfig';
import { fetchBalanceStatus } from './apiBalance';
import { authedFetch } from './authedFetch';

vi.mock('./authedFetch', async (original) => ({ ...(await original<object>()), authedFetch: vi.fn() }));

beforeEach(() => {
  setServerUrl('https://norvo.example');
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test.each([
  [403, 1],
  [502, 4],
])('an answer with status %d is final after %d requests', async (status, requests) => {
  vi.mocked(authedFetch).mockReset();
  vi.mocked(authedFetch).mockImplementation(async () => new Response('', { status }));
  // The expectation is attached before the timers run, since the request may reject while they do
  // and would then have no handler.
  const failed = expect(fetchBalanceStatus()).rejects.toThrow(`balance/status: ${status}`);
  await vi.runAllTimersAsync();
  await failed;
  expect(authedFetch).toHaveBeenCalledTimes(requests);
});
