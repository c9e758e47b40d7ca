/** The reactions of every conversation that was seen since the app's start. */
import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import {
  badgesOf,
  foldReactions,
  type ReactionBadge,
  type ReactionFold,
  sanitizeReactionEvents,
  standingReactions,
} from './reactions';

type ReactionStore = {
  bySession: ReadonlyMap<string, ReactionFold>;
  /** Takes events as a machine sent them. */
  apply: (sessionId: string, events: unknown) => void;
  forget: (sessionId: string) => void;
};

const NO_REACTIONS: ReactionFold = new Map();

export const useReactionStore = create<ReactionStore>()((set, get) => ({
  bySession: new Map(),

  apply: (sessionId, events) => {
    const { bySession } = get();
    const known = bySession.get(sessionId) ?? NO_REACTIONS;
    const fold = foldReactions(known, sanitizeReactionEvents(events));
    if (fold !== known) set({ bySession: new Map(bySession).set(sessionId, fold) });
  },
  forget: (sessionId) => {
    const bySession = new Map(get().bySession);
    if (bySession.delete(sessionId)) set({ bySession });
  },
}));

/** Pages of a transcript carry the reactions of its session. */
export function applyReactionsFromPage(sessionId: string, page: unknown): void {
  if (typeof page === 'object' && page !== null && 'reactions' in page) {
    useReactionStore.getState().apply(sessionId, page.reactions);
  }
}

/** Renders only when the reactions of this very message change. */
export function useMessageReactionBadges(sessionId: string, messageId?: string | null): ReactionBadge[] {
  const standing = useReactionStore(
    useShallow(({ bySession }) => (messageId ? standingReactions(bySession.get(sessionId), messageId) : [])),
  );
  return badgesOf(standing);
}
