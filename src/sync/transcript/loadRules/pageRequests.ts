/** Tracks which page request of a session is current: each one supersedes those before it. */

export type TimelinePageRequestState = {
  generation: number;
  /** The newest page, or one around a message, is on its way. */
  latestInFlight: boolean;
};

export type TimelinePageRequestToken = { generation: number; intent: 'latest' | 'older' };

export function initialTimelinePageRequestState(): TimelinePageRequestState {
  return { generation: 0, latestInFlight: false };
}

export function beginLatestPageRequest(state: TimelinePageRequestState): {
  state: TimelinePageRequestState;
  token: TimelinePageRequestToken;
} {
  const generation = state.generation + 1;
  return { state: { generation, latestInFlight: true }, token: { generation, intent: 'latest' } };
}

/** There is no token while the newest page is being loaded, since that decides where older pages begin. */
export function beginOlderPageRequest(state: TimelinePageRequestState): {
  state: TimelinePageRequestState;
  token: TimelinePageRequestToken | null;
} {
  if (state.latestInFlight) return { state, token: null };
  const generation = state.generation + 1;
  return { state: { generation, latestInFlight: false }, token: { generation, intent: 'older' } };
}

/** Does nothing for a superseded request: the flag belongs to the newer one. */
export function finishLatestPageRequest(
  state: TimelinePageRequestState,
  token: TimelinePageRequestToken,
): TimelinePageRequestState {
  return token.intent === 'latest' && isCurrentPageRequest(state, token)
    ? { ...state, latestInFlight: false }
    : state;
}

export function isCurrentPageRequest(
  state: TimelinePageRequestState,
  token: TimelinePageRequestToken,
): boolean {
  return token.generation === state.generation;
}
