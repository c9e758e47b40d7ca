/** Which page request of a session counts: each one supersedes those before it. */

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

/** There is no token while the newest page is on its way: it decides where the older ones begin. */
export function beginOlderPageRequest(state: TimelinePageRequestState): {
  state: TimelinePageRequestState;
  token: TimelinePageRequestToken | null;
} {
  if (state.latestInFlight) return { state, token: null };
  const generation = state.generation + 1;
  return { state: { generation, latestInFlight: false }, token: { generation, intent: 'older' } };
}

/** A request that a newer one superseded leaves the mark to that one. */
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
