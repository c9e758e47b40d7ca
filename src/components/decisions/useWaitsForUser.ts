import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { useStorage } from '@/sync/store/storage';
import { interactionRequestId } from '@/sync/transcript/items/interactionRequests';
import { isRailStateToolMessage } from '@/sync/transcript/items/toolClasses';
import { useOpenRequests } from './useOpenRequests';

/** Whether the agent of a conversation waits for its user: for the card at the end of the transcript, or without a card. */
export function useWaitsForUser(sessionId: string): boolean {
  const { count } = useOpenRequests(sessionId);
  const cardId = useStorage(({ sessionMessages }) => {
    const last = sessionMessages.get(sessionId)?.chatItems.findLast((item) => {
      if (item.kind === 'tool-call') return !isRailStateToolMessage(item);
      // The agent never got it.
      return item.kind !== 'user-text' || item.meta?.deliveryState !== 'failed';
    });
    return last?.kind === 'tool-call' ? interactionRequestId(last.tool.name, last.tool.result) : null;
  });
  const isCardOpen = useDecisionDockStore(({ cards }) =>
    cards.some(({ id, status }) => id === cardId && status === 'pending'),
  );
  return count > 0 || isCardOpen;
}
