/** Follows the turns of agents: who begins to answer, and what they have answered. */
import type { Session, SessionMessages, StorageState } from '@/sync/store/types';
import type { AgentTextMessage } from '@/sync/transcript/reducer/reducerTypes';

export type TurnNews =
  | { kind: 'answering'; sessionId: string }
  /** Without the message, if the conversation isn't in front, or shows an older part of its transcript. */
  | { kind: 'answered'; sessionId: string; answer?: AgentTextMessage };

/** A turn that began in front of the user, with the answer that was the newest then. */
type Turn = { previousId: string | undefined; isOver: boolean };

type Store = Pick<StorageState, 'isDataReady' | 'sessions' | 'sessionMessages'>;

export type TurnFollower = {
  /** Takes each state of the store with the one before. */
  follow(state: Store, before: Store): TurnNews[];
  /** The conversation is in front, where a turn may be under way already. Further calls change nothing. */
  join(sessionId: string, state: Store): TurnNews[];
};

export function followTurns(isInFront: (sessionId: string) => boolean): TurnFollower {
  const turns = new Map<string, Turn>();

  const followSession = (session: Session, before: Session | undefined, state: Store): TurnNews[] => {
    const { id: sessionId } = session;
    if (!isInFront(sessionId)) {
      turns.delete(sessionId);
      return before && !before.unread && session.unread ? [{ kind: 'answered', sessionId }] : [];
    }
    const isWorking = works(session);
    if (isWorking === (!!before && works(before))) return [];
    if (!isWorking) {
      const turn = turns.get(sessionId);
      if (turn) turn.isOver = true;
      return [];
    }
    return begin(sessionId, state);
  };

  const begin = (sessionId: string, state: Store): TurnNews[] => {
    const previousId = newestAnswer(state.sessionMessages.get(sessionId))?.id;
    turns.set(sessionId, { previousId, isOver: false });
    return [{ kind: 'answering', sessionId }];
  };

  const join = (sessionId: string, state: Store): TurnNews[] => {
    const session = state.sessions.get(sessionId);
    if (!state.isDataReady || !session || !works(session) || turns.has(sessionId)) return [];
    const news = begin(sessionId, state);
    return waitsForUser(session) ? [] : news;
  };

  const follow = (state: Store, before: Store): TurnNews[] => {
    // Streamed pieces change neither.
    if (state.sessions === before.sessions && state.sessionMessages === before.sessionMessages) return [];
    const news: TurnNews[] = [];
    if (state.sessions !== before.sessions && before.isDataReady) {
      for (const [id, session] of state.sessions) {
        const previous = before.sessions.get(id);
        if (session !== previous) news.push(...followSession(session, previous, state));
      }
    }
    for (const [sessionId, { isOver, previousId }] of turns) {
      if (!isOver) continue;
      const transcript = state.sessionMessages.get(sessionId);
      const answer = newestAnswer(transcript);
      if (transcript?.hasNewerMessages) news.push({ kind: 'answered', sessionId });
      else if (answer && answer.id !== previousId) news.push({ kind: 'answered', sessionId, answer });
      else continue;
      turns.delete(sessionId);
    }
    return news;
  };

  return { follow, join };
}

/** A turn goes on while it waits for the user. */
function works(session: Session): boolean {
  return session.thinking || waitsForUser(session);
}

function waitsForUser({ thinkingStatus, agentState }: Session): boolean {
  return thinkingStatus === 'requires_action' || Object.keys(agentState?.requests ?? {}).length > 0;
}

/** The answer to the user's newest message. */
function newestAnswer(transcript: SessionMessages | undefined): AgentTextMessage | undefined {
  if (!transcript?.isLoaded || transcript.isCachePlaceholder) return undefined;
  const newest = transcript.messages.findLast(
    (message) =>
      message.kind === 'user-text' ||
      (message.kind === 'agent-text' && !message.isThinking && !message.isInterim),
  );
  return newest?.kind === 'agent-text' ? newest : undefined;
}
