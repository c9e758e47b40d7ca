import { useCardMachineSync } from '@/attention/useCardSync';
import { useStorage } from '@/sync/store/storage';

/** Keeps the cards of a conversation's machine fresh. For a machine without cards it offers nothing yet. */
export function ConversationInteractionLinks({ sessionId }: { sessionId: string }) {
  useCardMachineSync(useStorage((state) => state.sessions.get(sessionId)?.metadata?.machineId));
  return null;
}
