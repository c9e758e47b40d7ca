/**
 * The tasks that agents elsewhere were given. They outlast the page: whoever comes back finds the agent at work, or its
 * answer, and needn't send the task again.
 */
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { keyId } from '@/loading/useKeyedInstance';
import type { MachineAnswer } from '@/sync/ops/envelope';
import { machineA2ACall } from '@/sync/ops/marketsAndAgents';
import type { TextKey } from '@/text';
import { captureUiFailure, PresentationFailure, type UiFailure } from '@/text/presentationFailure';
import { withEntry, withoutEntry } from '@/utils/mapEntries';
import { isMachineOfflineError, refusalError } from '@/utils/rpcError';
import { type AgentTask, AgentTaskSchema } from './agentMarketplace';

export const A2A_TIMEOUT_MS = 8_000;

export type AgentCall =
  | { state: 'working'; isSlow: boolean }
  | { state: 'answered'; task: AgentTask }
  | { state: 'failed'; failure: UiFailure };

/** The latest task of each agent, by the machine and the URL at which the agent takes calls. */
const calls = createStore<ReadonlyMap<string, AgentCall>>(() => new Map());

export function useAgentCall(machineId: string | undefined, url: string | undefined): AgentCall | undefined {
  return useStore(calls).get(keyId([machineId, url]));
}

/** Does nothing while the agent is at work. Resolves with whether the agent has answered. */
export async function callAgent(machineId: string, url: string, text: string): Promise<boolean> {
  const key = keyId([machineId, url]);
  if (calls.getState().get(key)?.state === 'working') return false;
  const show = (call: AgentCall) => calls.setState((current) => withEntry(current, key, call), true);
  show({ state: 'working', isSlow: false });
  const timer = setTimeout(() => show({ state: 'working', isSlow: true }), A2A_TIMEOUT_MS);
  let outcome: AgentCall;
  try {
    const answer = await machineA2ACall(machineId, url, text);
    const task = AgentTaskSchema.parse(payloadOf(answer, 'task', 'skills.agentCallFailed'));
    outcome = { state: 'answered', task };
  } catch (error) {
    outcome = { state: 'failed', failure: keptFailure(error, 'skills.agentCallFailed') };
  }
  clearTimeout(timer);
  show(outcome);
  return outcome.state === 'answered';
}

export function forgetOutcome(machineId: string | undefined, url: string | undefined): void {
  const key = keyId([machineId, url]);
  if (calls.getState().get(key)?.state === 'working') return;
  calls.setState((current) => withoutEntry(current, key), true);
}

export function payloadOf(answer: MachineAnswer, field: string, otherwise: TextKey): unknown {
  const payload = answer[field];
  if (answer.success !== true || !payload) {
    throw answer.error ? refusalError(answer.error) : new PresentationFailure(otherwise);
  }
  return payload;
}

export function keptFailure(error: unknown, otherwise: TextKey): UiFailure {
  // The error's message names the machine by its id.
  if (isMachineOfflineError(error)) return new PresentationFailure('loadError.offline');
  return captureUiFailure(error) || new PresentationFailure(otherwise);
}
