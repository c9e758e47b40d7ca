/** Tells whoever listens what agents push to the app beside their conversations. */
type AgentPushListener = (agentId: string, event: string) => void;

const listeners = new Set<AgentPushListener>();

export function onAgentPush(listener: AgentPushListener): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

export const onHypothesisPush = onAgentPush;

export function emitAgentPush(agentId: string, event: string): void {
  for (const listener of [...listeners]) listener(agentId, event);
}
