// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { apiSocket } from '@/sync/apiSocket';
import { uiFailureText } from '@/text/presentationFailure';
import { drawHook } from '@/utils/drawHook.fixture';
import { UnansweredChange } from '@/utils/rpcError';
import { artifactText } from './agentMarketplace';
import { useAgentMarketplace } from './useAgentMarketplace';

const ask = vi.spyOn(apiSocket, 'machineRPC');
beforeEach(() => void ask.mockReset());

const drawMarket = (machineId?: string) => {
  const { now: market } = drawHook(() => useAgentMarketplace(machineId));
  const discover = async (address: string, card: object = { name: address }) => {
    ask.mockResolvedValueOnce({ success: true, card });
    act(() => market().setAddress(address));
    await act(() => market().discover());
  };
  return { market, discover };
};

test('an agent that is found again comes first with its new card, and is called at the URL that it names', async () => {
  const { market, discover } = drawMarket('desk');
  await discover(' http://a ');
  await discover('http://b');
  await discover('http://a', { name: 'A', url: 'http://a/calls' });
  expect(market().agents.map(({ address }) => address)).toEqual(['http://a', 'http://b']);
  expect(market()).toMatchObject({ address: '', selected: { card: { name: 'A' } } });

  ask.mockResolvedValueOnce({ success: true, task: { status: 'completed' } });
  act(() => market().setText(' Water the beds '));
  await act(async () => market().send());
  expect(ask.mock.lastCall?.[2]).toEqual({ url: 'http://a/calls', text: 'Water the beds' });
  expect(market()).toMatchObject({
    text: ' Water the beds ',
    call: { state: 'answered', task: { status: 'completed', artifacts: [] } },
  });
  await discover('http://c');
  expect(market()).toMatchObject({ selected: { address: 'http://c' }, call: null });
});

test('an agent that is found while a task is typed for another one does not receive it', async () => {
  const { market, discover } = drawMarket('desk');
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

test('a task is given once, and its late answer is not shown for another agent', async () => {
  const { market, discover } = drawMarket('desk');
  await discover('http://a');
  await discover('http://b');
  const operation = manualCalls<unknown[], unknown>();
  ask.mockImplementation(operation.call);
  const send = () => act(() => void market().send());
  act(() => market().setText('Water the beds'));
  send();
  send();
  expect(operation.calls).toHaveLength(1);
  act(() => market().select('http://a'));
  await operation.answer(0, { success: true, task: {} });
  expect(market()).toMatchObject({ call: null, text: 'Water the beds' });
  send();
  await operation.fail(1, new UnansweredChange('operation has timed out'));
  const { call } = market();
  expect(call?.state === 'failed' && uiFailureText(call.failure)).toContain('Look whether it has');
});

test('a refusal is shown in the words of the machine or in our own, and keeps the address', async () => {
  const { market } = drawMarket('desk');
  const shown = async (now = market) => {
    act(() => now().setAddress('http://a'));
    await act(() => now().discover());
    const { discoveryFailure } = now();
    return discoveryFailure && uiFailureText(discoveryFailure);
  };
  ask.mockResolvedValueOnce({ success: false, error: 'Nobody is there.' });
  expect(await shown()).toBe('Nobody is there.');
  ask.mockResolvedValueOnce({ success: true });
  expect(await shown()).toBe('Could not find an agent at this address');
  expect(market()).toMatchObject({ address: 'http://a', agents: [] });
  expect(await shown(drawMarket().market)).toContain('No machine connected');
});

test('an artifact without a text shows as JSON', () => {
  expect([{ text: 'Done' }, { text: 4 }, null].map(artifactText)).toEqual(['Done', '{"text":4}', 'null']);
});
