/** Finds agents elsewhere and gives them tasks, all of it through a machine. */
import { useReducer, useState } from 'react';
import { withTimeout } from '@/net/withTimeout';
import type { MachineAnswer } from '@/sync/ops/envelope';
import { machineA2ACall, machineA2ADiscover } from '@/sync/ops/marketsAndAgents';
import type { TextKey } from '@/text';
import { captureUiFailure, PresentationFailure, type UiFailure } from '@/text/presentationFailure';
import { isMachineOfflineError, refusalError } from '@/utils/rpcError';
import { AgentCardSchema, AgentTaskSchema, EMPTY_MARKETPLACE, nextMarketplace } from './agentMarketplace';

const A2A_TIMEOUT_MS = 8_000;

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

  const call = async () => {
    const task = text.trim();
    if (!machineId || !selected || !task) return;
    const called = selected.address;
    const target = selected.card.url || called;
    dispatch({ type: 'call', address: called });
    try {
      const request = machineA2ACall(machineId, target, task);
      const answer = await withTimeout(request, A2A_TIMEOUT_MS, 'a2a-call');
      const result = AgentTaskSchema.parse(payloadOf(answer, 'task', 'skills.agentCallFailed'));
      dispatch({ type: 'answer', address: called, task: result });
    } catch (error) {
      const failure = keptFailure(error, 'skills.agentCallFailed');
      dispatch({ type: 'callFailed', address: called, failure });
    }
  };

  return {
    ...state,
    selected,
    /** Whether the selected agent is working on a task. */
    calling: selected !== undefined && state.called === selected.address,
    address,
    setAddress,
    text,
    setText,
    discover,
    call,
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

function keptFailure(error: unknown, otherwise: TextKey): UiFailure {
  // The error's message names the machine by its id.
  if (isMachineOfflineError(error)) return new PresentationFailure('loadError.offline');
  return captureUiFailure(error) || new PresentationFailure(otherwise);
}
