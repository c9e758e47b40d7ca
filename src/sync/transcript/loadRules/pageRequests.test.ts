/*
 * Passes the state from one request to the next and checks which token is still current. The
 * functions return states instead of changing them, so each step must use the state of the step
 * before.
 */
import { expect, test } from 'vitest';
import {
  beginLatestPageRequest,
  beginOlderPageRequest,
  finishLatestPageRequest,
  initialTimelinePageRequestState,
  isCurrentPageRequest,
} from './pageRequests';

test('the newest page supersedes an older one, and none begins until it is there', () => {
  const older = beginOlderPageRequest(initialTimelinePageRequestState());
  const latest = beginLatestPageRequest(older.state);
  expect(older.token && isCurrentPageRequest(latest.state, older.token)).toBe(false);
  expect(beginOlderPageRequest(latest.state)).toEqual({ state: latest.state, token: null });

  const done = finishLatestPageRequest(latest.state, latest.token);
  // The older request took generation 1 and the newest page 2. Finishing uses up none, and neither
  // did the refused request.
  expect(beginOlderPageRequest(done).token).toEqual({ generation: 3, intent: 'older' });
});

test('a superseded request does not end the newer one', () => {
  const first = beginLatestPageRequest(initialTimelinePageRequestState());
  const second = beginLatestPageRequest(first.state);
  expect(finishLatestPageRequest(second.state, first.token)).toBe(second.state);
  expect(finishLatestPageRequest(second.state, second.token).latestInFlight).toBe(false);
});
