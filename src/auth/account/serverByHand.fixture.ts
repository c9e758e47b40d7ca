/** A fake server whose every answer the test gives, and a fake clock. */
import { act } from 'react';
import { onTestFinished, vi } from 'vitest';

type Request = { url: string; body: Record<string, unknown>; headers: Headers };

export function serverByHand() {
  const requests: Request[] = [];
  const waiting: { resolve(response: object): void; reject(failure: Error): void }[] = [];
  vi.useFakeTimers();
  vi.stubGlobal('fetch', (url: string, { body, headers }: RequestInit) => {
    requests.push({ url, body: JSON.parse(String(body ?? '{}')), headers: new Headers(headers) });
    return new Promise((resolve, reject) => waiting.push({ resolve, reject }));
  });
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });

  const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  const latest = async () => {
    await pass(0);
    const request = waiting.pop();
    if (!request) throw new Error('Nobody waits for an answer');
    return request;
  };

  return {
    requests,
    pass,
    /** Does something in the interface and lets everything happen that needs no answer. */
    async press(action: () => unknown) {
      act(() => void action());
      await pass(0);
    },
    /** Answers the latest request that is still pending. */
    async answer(body: unknown, status = 200) {
      (await latest()).resolve({ ok: status < 300, status, text: async () => JSON.stringify(body) ?? '' });
      await pass(0);
    },
    async fail() {
      (await latest()).reject(new TypeError('Failed to fetch'));
      await pass(0);
    },
  };
}
