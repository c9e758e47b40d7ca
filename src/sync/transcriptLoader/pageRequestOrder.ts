/** Tracks, for every session, which request for a page of its transcript is current. */
import {
  beginLatestPageRequest,
  beginOlderPageRequest,
  finishLatestPageRequest,
  initialTimelinePageRequestState,
  isCurrentPageRequest,
  type TimelinePageRequestState,
  type TimelinePageRequestToken,
} from '../transcript/loadRules/pageRequests';

export class PageRequestOrder {
  private readonly states = new Map<string, TimelinePageRequestState>();

  /** For the newest page, and for one around a message. `finishLatest` must follow. */
  beginLatest(sessionId: string): TimelinePageRequestToken {
    const { state, token } = beginLatestPageRequest(this.state(sessionId));
    this.states.set(sessionId, state);
    return token;
  }

  /** Null while the newest page is on its way. */
  beginOlder(sessionId: string): TimelinePageRequestToken | null {
    const { state, token } = beginOlderPageRequest(this.state(sessionId));
    this.states.set(sessionId, state);
    return token;
  }

  finishLatest(sessionId: string, token: TimelinePageRequestToken): void {
    this.states.set(sessionId, finishLatestPageRequest(this.state(sessionId), token));
  }

  owns(sessionId: string, token: TimelinePageRequestToken): boolean {
    return isCurrentPageRequest(this.state(sessionId), token);
  }

  isLatestInFlight(sessionId: string): boolean {
    return this.state(sessionId).latestInFlight;
  }

  /** For loads that supersede no other, and end with the current request. */
  currentToken(sessionId: string): TimelinePageRequestToken {
    return { generation: this.state(sessionId).generation, intent: 'latest' };
  }

  private state(sessionId: string): TimelinePageRequestState {
    return this.states.get(sessionId) ?? initialTimelinePageRequestState();
  }
}
