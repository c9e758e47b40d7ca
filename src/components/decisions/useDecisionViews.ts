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
import { type OpenRequest, useOpenRequestStore } from '@/attention/openRequests';
import { useNow } from '@/hooks/useNow';
import { useWobbaContinuedFrom } from '@/sync/personas/useWobbas';
import { continuedFromChain } from '@/sync/session/continuationChain';
import { useStorage } from '@/sync/store/storage';
import { useRequestsIn } from './useOpenRequests';

type Id = string | null | undefined;

/**
 * @param ownerId a persona's main conversation, or any conversation
 * @param machineId absent for the cards of every machine; null while the machine isn't known, which shows none
 */
export function useDecisionView(ownerId: Id, machineId?: string | null): DecisionView {
  return useDecisionViewOf(useJoinedConversations(ownerId), machineId);
}

/** The same for several conversations together. */
export function useDecisionViewOf(sessionIds: readonly string[], machineId?: string | null): DecisionView {
  const [first, ...others] = sessionIds;
  // The cards of other conversations come and go without drawing this one again.
  const own = useDecisionDockStore(useShallow(({ cards }) => cardsOfConversation(cards, first, others)));
  const now = useNow(undefined, own.some(canExpire));
  return selectConversationDecisionView(own, first, machineId, now, others);
}

/** The requests without a card that wait in other conversations of a persona. */
export function useRequestsElsewhere(mainThreadId: string): readonly OpenRequest[] {
  return useRequestsIn(useJoinedConversations(mainThreadId).slice(1));
}

/**
 * The conversation with those whose requests count as its own: the ones that it continues, and for the main one of a
 * persona all others in which the persona asks.
 */
export function useJoinedConversations(sessionId: Id): readonly string[] {
  const ofPersona = useWobbaContinuedFrom(sessionId);
  const threads = useOpenRequestStore(
    useShallow((state) =>
      state.threads.flatMap((thread) => (thread.mainThreadId === sessionId ? thread.sessionId : [])),
    ),
  );
  return useStorage(
    useShallow(({ sessions }) => {
      if (!sessionId) return [];
      const chain = sessions.get(sessionId)?.metadata?.continuationChain;
      return [...new Set([sessionId, ...continuedFromChain({ sessionId, chain }), ...ofPersona, ...threads])];
    }),
  );
}

/** The steps that wait for the user to take over. */
export function useHandoffCardsForSession(sessionId: Id, wobbaId: Id = null): readonly DecisionCard[] {
  return useDecisionDockStore(
    useShallow(({ cards }) => selectHandoffCardsForSession(cards, sessionId, wobbaId)),
  );
}
