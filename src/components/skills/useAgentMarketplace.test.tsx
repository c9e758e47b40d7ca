// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { apiSocket } from '@/sync/apiSocket';
import { noteAccountChange } from '@/sync/server/captureAccount';
import { uiFailureText } from '@/text/presentationFailure';
import { drawHook } from '@/utils/drawHook.fixture';
import { UnansweredChange } from '@/utils/rpcError';
import { artifactText } from './agentMarketplace';
import { useAgentMarketplace } from './useAgentMarketplace';

const ask = vi.spyOn(apiSocket, 'machineRPC');
beforeEach(() => {
  ask.mockReset();
  // Forgets what the other tests have found and typed.
  noteAccountChange();
});

const drawMarket = () => {
  const hook = drawHook(() => useAgentMarketplace('desk'));
  const market = () => hook.now();
  const discover = async (address: string, card: object = { name: address }) => {
    ask.mockResolvedValueOnce({ success: true, card });
    act(() => market().setAddress(address));
    await act(() => market().discover());
  };
  return { market, discover, unmount: hook.unmount };
};

test('an agent that is found again comes first with its new card, and is called at the URL that it names', async () => {
  const { market, discover, unmount } = drawMarket();
  await discover(' http://a ');
  await discover('http://b');
  await discover('http://a', { name: 'A', url: 'http://a/calls' });
  expect(market().agents.map(({ address }) => address)).toEqual(['http://a', 'http://b']);
  expect(market()).toMatchObject({ address: '', selected: { card: { name: 'A' } } });

  ask.mockResolvedValueOnce({ success: true, task: { status: 'completed' } });
  act(() => market().setText(' Water the beds '));
  await act(async () => market().send());
  expect(ask.mock.lastCall?.[2]).toEqual({ url: 'http://a/calls', text: 'Water the beds' });
  const answered = { state: 'answered', task: { status: 'completed', artifacts: [] } };
  expect(market().call).toEqual(answered);
  unmount();
  const later = drawMarket();
  expect(later.market().call).toEqual(answered);
  act(() => later.market().select('http://a'));
  expect(later.market().call).toBeUndefined();
});

test('an agent that is found while a task is typed for another one does not receive it', async () => {
  const { market, discover } = drawMarket();
  await discover('http://a');
  const search = manualCalls<unknown[], unknown>();
  ask.mockImplementationOnce(search.call);
  act(() => market().setAddress('http://b'));
  act(() => void market().discover());
  act(() => market().setText('Water the beds'));
  await search.answer(0, { success: true, card: { name: 'B' } });
  expect(market()).toMatchObject({
    agents: [{ card: { name: 'B' } }, {}],
    selected: { address: 'http://a' },
  });
});

test('a task is given once, and its answer waits for a user who has turned to another agent or left the page', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const first = drawMarket();
  await first.discover('http://a');
  await first.discover('http://b');
  const operation = manualCalls<unknown[], unknown>();
  act(() => first.market().select('http://a'));
  act(() => first.market().setText('Water the beds'));
  ask.mockImplementationOnce(operation.call);
  act(() => void first.market().send());
  act(() => void vi.advanceTimersByTime(8_000));
  expect(first.market().call).toEqual({ state: 'working', isSlow: true });
  act(() => first.market().select('http://b'));
  expect(first.market().call).toBeUndefined();
  act(() => first.market().setAddress('http://c'));
  first.unmount();

  const second = drawMarket();
  expect(second.market()).toMatchObject({ address: 'http://c', text: 'Water the beds' });
  act(() => second.market().select('http://a'));
  expect(second.market().call).toEqual({ state: 'working', isSlow: true });
  act(() => void second.market().send());
  await second.discover('http://b');
  await operation.fail(0, new UnansweredChange('operation has timed out'));
  expect(second.market().call).toBeUndefined();
  act(() => second.market().select('http://a'));
  const { call } = second.market();
  expect(call?.state === 'failed' && uiFailureText(call.failure)).toContain('Look whether it has');
  expect(ask.mock.calls.filter(([, method]) => method === 'a2a-call')).toHaveLength(1);
});

test('a refusal is shown in the words of the machine or in our own, and keeps the address', async () => {
  const { market } = drawMarket();
  act(() => market().setAddress('http://a'));
  const shown = async () => {
    await act(() => market().discover());
    const { discoveryFailure } = market();
    return discoveryFailure && uiFailureText(discoveryFailure);
  };
  ask.mockResolvedValueOnce({ success: false, error: 'Nobody is there.' });
  expect(await shown()).toBe('Nobody is there.');
  ask.mockResolvedValueOnce({ success: true });
  expect(await shown()).toBe('Could not find an agent at this address');
  expect(market()).toMatchObject({ address: 'http://a', agents: [] });
});

test('an artifact without a text shows as JSON', () => {
  expect([{ text: 'Done' }, { text: 4 }, null].map(artifactText)).toEqual(['Done', '{"text":4}', 'null']);
});
