// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { drawHook } from '@/utils/drawHook.fixture';
import { UnansweredChange } from '@/utils/rpcError';
import { useMachineUpdate } from './useMachineUpdate';

const { authedFetch, alert } = vi.hoisted(() => ({ authedFetch: vi.fn(), alert: vi.fn() }));
vi.mock('expo-router', () => ({ useIsFocused: () => true }));
vi.mock('@/modal/modalManager', () => ({ Modal: { alert } }));
vi.mock('@/sync/api/authedFetch', () => ({ authedFetch }));
vi.mock('@/sync/server/serverConfig', async (original) => ({
  ...(await original<object>()),
  requireServerUrl: () => 'https://server',
}));

const answer = (body: object, status = 200) => new Response(JSON.stringify(body), { status });
const settled = () => act(async () => {});

beforeEach(() => {
  vi.resetAllMocks();
});

test("another machine never shows or receives the first one's state", async () => {
  const requests = manualCalls<[url: string], Response>();
  authedFetch.mockImplementation(requests.call);
  const hook = drawHook(() => useMachineUpdate('a', true));
  await requests.answer(0, answer({ target: {}, availableVersion: '1.3' }));
  expect(hook.now().state?.availableVersion).toBe('1.3');

  const onChecked = vi.fn();
  act(() => void hook.now().check(onChecked));
  hook.draw(() => useMachineUpdate('b', true));
  expect(hook.now()).toMatchObject({ state: undefined, checking: false });
  await requests.answer(2, new Response('', { status: 502 }));
  await requests.answer(1, answer({ target: {}, availableVersion: '1.4' }));
  expect(hook.now().state).toBeUndefined();
  expect(onChecked).not.toHaveBeenCalled();
});

test('an update is polled every five seconds until it ends, and started only once', async () => {
  vi.useFakeTimers();
  try {
    const running = { target: {}, operation: { status: 'downloading', targetVersion: '2' } };
    authedFetch.mockResolvedValueOnce(answer({ target: {}, updateAvailable: true }));
    const hook = drawHook(() => useMachineUpdate('a', true));
    await settled();
    authedFetch.mockResolvedValueOnce(answer({})).mockResolvedValueOnce(answer(running));
    await act(() => hook.now().start('Could not start the update'));
    expect(hook.now().inFlight).toBe(true);

    authedFetch.mockResolvedValueOnce(answer({ target: {}, operation: { status: 'succeeded' } }));
    await act(() => vi.advanceTimersByTimeAsync(5_000));
    expect(hook.now().inFlight).toBe(false);
    await act(() => vi.advanceTimersByTimeAsync(20_000));
    expect(authedFetch.mock.calls.map(([, options]) => options?.method ?? 'GET')).toEqual([
      'GET',
      'POST',
      'GET',
      'GET',
    ]);
  } finally {
    vi.useRealTimers();
  }
});

test.each([
  [
    'refused',
    async () => answer({ error: 'Not today', code: 'Busy' }, 409),
    [['Could not start the update', 'Not today']],
  ],
  [
    'lost',
    () => Promise.reject(new UnansweredChange('HTTP 502')),
    [['Could not start the update', expect.stringContaining('No answer came')]],
  ],
])(
  'a start whose answer is %s is not repeated, and an update that runs nevertheless is shown',
  async (_, lost, alerts) => {
    authedFetch.mockResolvedValueOnce(answer({ target: {} }));
    const hook = drawHook(() => useMachineUpdate('a', true));
    await settled();
    const running = { target: {}, operation: { status: 'queued' } };
    authedFetch.mockImplementationOnce(lost).mockImplementation(async () => answer(running));
    await act(() => hook.now().start('Could not start the update'));
    expect(alert.mock.calls).toEqual(alerts);
    expect(authedFetch.mock.calls.filter(([, options]) => options?.method === 'POST')).toHaveLength(1);
    expect(hook.now().inFlight).toBe(true);
  },
);
