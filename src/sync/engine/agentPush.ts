/** The events that agents push to the app outside their conversations. */
import { createListeners } from '@/utils/listeners';

type AgentPushListener = (agentId: string, event: string) => void;

const listeners = createListeners<[agentId: string, event: string]>('agent push');

export function onAgentPush(listener: AgentPushListener): () => void {
  return listeners.subscribe(listener);
}

export const onHypothesisPush = onAgentPush;

export function emitAgentPush(agentId: string, event: string): void {
  listeners.emit(agentId, event);
}
