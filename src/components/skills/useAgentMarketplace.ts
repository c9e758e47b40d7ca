/** Finds agents elsewhere and gives them tasks, all of it through a machine. */
import { useReducer, useState } from 'react';
import { withTimeout } from '@/net/withTimeout';
import type { MachineAnswer } from '@/sync/ops/envelope';
import { machineA2ACall, machineA2ADiscover } from '@/sync/ops/marketsAndAgents';
import type { TextKey } from '@/text';
import { captureUiFailure, PresentationFailure, type UiFailure } from '@/text/presentationFailure';
import { isMachineOfflineError, refusalError } from '@/utils/rpcError';
import {
  type AgentCall,
  AgentCardSchema,
  AgentTaskSchema,
  EMPTY_MARKETPLACE,
  nextMarketplace,
} from './agentMarketplace';

const DISCOVERY_TIMEOUT_MS = 8_000;

export function useAgentMarketplace(machineId: string | undefined) {
  const [state, dispatch] = useReducer(nextMarketplace, EMPTY_MARKETPLACE);
  const [address, setAddress] = useState('');
  const selected = state.agents.find((agent) => agent.address === state.selected);

  const discover = async () => {
    const typed = address.trim();
    if (!typed) return;
    if (!machineId) {
      dispatch({ type: 'notFound', failure: new PresentationFailure('agent.noMachine') });
      return;
    }
    dispatch({ type: 'discover' });
    try {
      const search = machineA2ADiscover(machineId, typed);
      const answer = await withTimeout(search, DISCOVERY_TIMEOUT_MS, 'a2a-discover');
      const card = AgentCardSchema.parse(payloadOf(answer, 'card', 'skills.agentDiscoverFailed'));
      dispatch({ type: 'found', agent: { address: typed, card } });
      setAddress((current) => (current.trim() === typed ? '' : current));
    } catch (error) {
      dispatch({ type: 'notFound', failure: failureOf(error, 'skills.agentDiscoverFailed') });
    }
  };

  const send = async () => {
    const task = state.text.trim();
    if (!machineId || !selected || !task || state.call?.state === 'working') return;
    const began = { state: 'working' } as const;
    dispatch({ type: 'call', call: began });
    const agent = selected.card.url || selected.address;
    let call: AgentCall;
    try {
      const answer = await machineA2ACall(machineId, agent, task);
      call = {
        state: 'answered',
        task: AgentTaskSchema.parse(payloadOf(answer, 'task', 'skills.agentCallFailed')),
      };
    } catch (error) {
      call = { state: 'failed', failure: failureOf(error, 'skills.agentCallFailed') };
    }
    dispatch({ type: 'ended', began, call });
  };

  return {
    ...state,
    selected,
    address,
    setAddress,
    setText: (text: string) => dispatch({ type: 'write', text }),
    discover,
    send,
    select: (agent: string) => dispatch({ type: 'select', address: agent }),
  };
}

function payloadOf(answer: MachineAnswer, field: string, otherwise: TextKey): unknown {
  const payload = answer[field];
  if (answer.success !== true || !payload) {
    throw answer.error ? refusalError(answer.error) : new PresentationFailure(otherwise);
  }
  return payload;
}

function failureOf(error: unknown, otherwise: TextKey): UiFailure {
  // The error's message names the machine by its id.
  if (isMachineOfflineError(error)) return new PresentationFailure('loadError.offline');
  return captureUiFailure(error) || new PresentationFailure(otherwise);
}
