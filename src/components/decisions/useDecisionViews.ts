/** What waits for the user in a conversation, from the store of all cards. */
import { useShallow } from 'zustand/react/shallow';
import { canExpire, type DecisionCard } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import {
  cardsOfConversation,
  type DecisionView,
  selectConversationDecisionView,
  selectHandoffCardsForSession,
} from '@/attention/decisionViews';
import { useNow } from '@/hooks/useNow';
import { useWobbaContinuedFrom } from '@/sync/personas/useWobbas';
import { continuedFromChain } from '@/sync/session/continuationChain';
import { useStorage } from '@/sync/store/storage';

type Id = string | null | undefined;

/**
 * @param ownerId a persona's main conversation, or any conversation
 * @param machineId absent for the cards of every machine; null while the machine isn't known, which shows none
 */
export function useDecisionView(ownerId: Id, machineId?: string | null): DecisionView {
  const earlier = useConversationEarlierSegments(ownerId);
  // The cards of other conversations come and go without drawing this one again.
  const own = useDecisionDockStore(useShallow(({ cards }) => cardsOfConversation(cards, ownerId, earlier)));
  const now = useNow(undefined, own.some(canExpire));
  return selectConversationDecisionView(own, ownerId, machineId, now, earlier);
}

/** The conversations that this one continues: by its own account, and by its persona's. */
export function useConversationEarlierSegments(sessionId: Id): readonly string[] {
  const ofPersona = useWobbaContinuedFrom(sessionId);
  return useStorage(
    useShallow(({ sessions }) => {
      const chain = sessions.get(sessionId ?? '')?.metadata?.continuationChain;
      return [...new Set([...continuedFromChain({ sessionId, chain }), ...ofPersona])];
    }),
  );
}

/** The steps that wait for the user to take over. */
export function useHandoffCardsForSession(sessionId: Id, wobbaId: Id = null): readonly DecisionCard[] {
  return useDecisionDockStore(
    useShallow(({ cards }) => selectHandoffCardsForSession(cards, sessionId, wobbaId)),
  );
}
