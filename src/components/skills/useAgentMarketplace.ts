/** Finds agents elsewhere and gives them tasks, all of it through a machine. */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { createFormDrafts } from '@/hooks/createFormDrafts';
import { keyId } from '@/loading/useKeyedInstance';
import { withTimeout } from '@/net/withTimeout';
import { machineA2ADiscover } from '@/sync/ops/marketsAndAgents';
import { captureAccount } from '@/sync/server/captureAccount';
import { withEntry } from '@/utils/mapEntries';
import { A2A_TIMEOUT_MS, callAgent, forgetOutcome, keptFailure, payloadOf, useAgentCall } from './agentCalls';
import {
  AgentCardSchema,
  type AgentMarketplace,
  EMPTY_MARKETPLACE,
  type MarketplaceEvent,
  nextMarketplace,
} from './agentMarketplace';

/** What was found through each machine outlasts the page, as do the typed texts: who looks at another tab comes back. */
const markets = createStore<ReadonlyMap<string, { market: AgentMarketplace; isSameAccount: () => boolean }>>(
  () => new Map(),
);
const typedAddresses = createFormDrafts<string>();
const typedTasks = createFormDrafts<string>();

function marketOf(key: string): AgentMarketplace {
  const found = markets.getState().get(key);
  return found?.isSameAccount() ? found.market : EMPTY_MARKETPLACE;
}

/** Unless the user has started typing another one. */
function forgetAddress(machineId: string, address: string): void {
  if (typedAddresses.get(machineId)?.trim() === address) typedAddresses.set(machineId, null);
}

export function useAgentMarketplace(machineId: string | undefined) {
  const key = keyId(machineId);
  const state = useStore(markets, () => marketOf(key));
  const address = typedAddresses.useForm(machineId) ?? '';
  const text = typedTasks.useForm(machineId) ?? '';
  const selected = state.agents.find((agent) => agent.address === state.selected);

  const isSameAccount = captureAccount();
  const dispatch = (event: MarketplaceEvent) => {
    if (!isSameAccount()) return;
    const market = nextMarketplace(marketOf(key), event);
    markets.setState((current) => withEntry(current, key, { market, isSameAccount }), true);
  };

  const discover = async () => {
    const typedAddress = address.trim();
    if (!machineId || !typedAddress) return;
    dispatch({ type: 'discover' });
    const taskBefore = typedTasks.get(machineId);
    try {
      const answer = await withTimeout(
        machineA2ADiscover(machineId, typedAddress),
        A2A_TIMEOUT_MS,
        'a2a-discover',
      );
      const card = AgentCardSchema.parse(payloadOf(answer, 'card', 'skills.agentDiscoverFailed'));
      // Enter must not give a task to another agent than the one for which it is being typed.
      const isBusy = typedTasks.get(machineId) !== taskBefore;
      dispatch({ type: 'found', agent: { address: typedAddress, card }, isBusy });
      forgetAddress(machineId, typedAddress);
    } catch (error) {
      dispatch({ type: 'notFound', failure: keptFailure(error, 'skills.agentDiscoverFailed') });
    }
  };

  const url = selected && (selected.card.url || selected.address);
  const call = useAgentCall(machineId, url);
  const { selection } = state;
  // An outcome that was on screen goes with the next selection, but waits for a user who only leaves the page.
  useEffect(
    () => () => {
      if (marketOf(key).selection !== selection) forgetOutcome(machineId, url);
    },
    [key, machineId, url, selection],
  );

  return {
    ...state,
    selected,
    /** The latest task of the selected agent. */
    call,
    address,
    setAddress: (typed: string) => typedAddresses.set(machineId, typed || null),
    text,
    setText: (typed: string) => typedTasks.set(machineId, typed || null),
    discover,
    send: async () => {
      const task = text.trim();
      if (!machineId || !url || !task) return;
      const isAnswered = await callAgent(machineId, url, task);
      if (isAnswered && typedTasks.get(machineId) === text) typedTasks.set(machineId, null);
    },
    select: (agent: string) => dispatch({ type: 'select', address: agent }),
  };
}
