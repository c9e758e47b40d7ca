// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { apiSocket } from '@/sync/apiSocket';
import { uiFailureText } from '@/text/presentationFailure';
import { drawHook } from '@/utils/drawHook.fixture';
import { artifactText } from './agentMarketplace';
import { useAgentMarketplace } from './useAgentMarketplace';

const ask = vi.spyOn(apiSocket, 'machineRPC');
beforeEach(() => void ask.mockReset());

const drawMarket = () => {
  const hook = drawHook(() => useAgentMarketplace('desk'));
  const market = () => hook.now();
  const discover = async (address: string, card: object = { name: address }) => {
    ask.mockResolvedValueOnce({ success: true, card });
    act(() => market().setAddress(address));
    await act(() => market().discover());
  };
  return { market, discover };
};

test('an agent that is found again comes first with its new card, and is called at the URL that it names', async () => {
  const { market, discover } = drawMarket();
  await discover(' http://a ');
  await discover('http://b');
  await discover('http://a', { name: 'A', url: 'http://a/calls' });
  expect(market().agents.map(({ address }) => address)).toEqual(['http://a', 'http://b']);
  expect(market()).toMatchObject({ address: '', selected: { card: { name: 'A' } } });

  ask.mockResolvedValueOnce({ success: true, task: { status: 'completed' } });
  act(() => market().setText(' Water the beds '));
  await act(() => market().call());
  expect(ask.mock.lastCall?.[2]).toEqual({ url: 'http://a/calls', text: 'Water the beds' });
  expect(market()).toMatchObject({ task: { status: 'completed', artifacts: [] }, calling: false });
});

test('an answer or a failure never shows under the name of another agent', async () => {
  const { market, discover } = drawMarket();
  await discover('http://a');
  await discover('http://b');
  act(() => market().setText('Water the beds'));
  for (const end of ['answer', 'fail'] as const) {
    const operation = manualCalls<unknown[], unknown>();
    ask.mockImplementationOnce(operation.call);
    act(() => market().select('http://a'));
    act(() => void market().call());
    expect(market().calling).toBe(true);
    act(() => market().select('http://b'));
    expect(market().calling).toBe(false);
    await operation[end](0, { success: true, task: { status: 'completed' } });
    expect(market()).toMatchObject({ called: null, task: null, callFailure: null });
  }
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
