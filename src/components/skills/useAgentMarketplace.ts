/** Finds agents elsewhere and gives them tasks, all of it through a machine. */
import { useReducer, useState } from 'react';
import { withTimeout } from '@/net/withTimeout';
import { machineA2ADiscover } from '@/sync/ops/marketsAndAgents';
import { A2A_TIMEOUT_MS, callAgent, keptFailure, payloadOf, useAgentCall } from './agentCalls';
import { AgentCardSchema, EMPTY_MARKETPLACE, nextMarketplace } from './agentMarketplace';

export function useAgentMarketplace(machineId: string | undefined) {
  const [state, dispatch] = useReducer(nextMarketplace, EMPTY_MARKETPLACE);
  const [address, setAddress] = useState('');
  const [text, setText] = useState('');
  const selected = state.agents.find((agent) => agent.address === state.selected);

  const discover = async () => {
    const typedAddress = address.trim();
    if (!machineId || !typedAddress) return;
    dispatch({ type: 'discover' });
    try {
      const answer = await withTimeout(
        machineA2ADiscover(machineId, typedAddress),
        A2A_TIMEOUT_MS,
        'a2a-discover',
      );
      const card = AgentCardSchema.parse(payloadOf(answer, 'card', 'skills.agentDiscoverFailed'));
      dispatch({ type: 'found', agent: { address: typedAddress, card } });
      // The user may have started typing another address.
      setAddress((typed) => (typed.trim() === typedAddress ? '' : typed));
    } catch (error) {
      dispatch({ type: 'notFound', failure: keptFailure(error, 'skills.agentDiscoverFailed') });
    }
  };

  const url = selected && (selected.card.url || selected.address);
  const call = useAgentCall(machineId, url, state.selection);

  return {
    ...state,
    selected,
    /** The latest task of the selected agent. */
    call,
    address,
    setAddress,
    text,
    setText,
    discover,
    send: () => {
      const task = text.trim();
      if (machineId && url && task) void callAgent(machineId, url, task);
    },
    select: (agent: string) => dispatch({ type: 'select', address: agent }),
  };
}
