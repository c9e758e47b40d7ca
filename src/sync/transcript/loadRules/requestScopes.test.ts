/*
 * Checks what a load may still write when its answer arrives, by three tests of growing lifetime:
 * the page request, the transcript request and the session's scope. One helper begins a load, and
 * the cases then change either the request scopes or the store beneath it. Later tests cover
 * sessions without a machine, the hold of an anchored load, account-wide work, and the scope's use
 * with the gate for visible loads.
 */
import { expect, test } from 'vitest';
import {
  beginLatestPageRequest,
  initialTimelinePageRequestState,
  isCurrentPageRequest,
} from './pageRequests';
import { canonicalReloadScope, type ScopeSource, TranscriptRequestScopes } from './requestScopes';
import { requestVisibleLoad, type VisibleLoadInflight } from './visibleLoadGate';

type SessionRow = NonNullable<ReturnType<ScopeSource['sessions']['get']>>;

const here = { path: '/work', host: 'desk', machineId: 'm' };
const parentThread = { lineage: { parentThreadId: 'p' } };

/**
 * Session "a" takes the change, while "b" stays the same, so that cases can act on a session
 * beside the one being loaded.
 */
function source(change: Partial<SessionRow> = {}, profileId = 'me'): ScopeSource {
  const row: SessionRow = { metadata: here, ...change };
  return { profile: { id: profileId }, sessions: new Map([['a', row]]).set('b', { metadata: here }) };
}

/** A load of session "a" under way, and which of the three tests still let it write. */
function beginLoad() {
  const scopes = new TranscriptRequestScopes();
  const page = beginLatestPageRequest(initialTimelinePageRequestState());
  const token = scopes.issue(source(), 'a', 'explicit');
  const scope = scopes.captureScope(source(), 'a');
  // Each call builds a new store by default. That is no change of scope, because scopes are
  // compared as strings and not by identity.
  const passes = (store = source(), pageRequests = page.state) => ({
    page: isCurrentPageRequest(pageRequests, page.token),
    request: scopes.owns(store, 'a', token),
    session: scopes.ownsScope(store, 'a', scope),
  });
  return { scopes, page, scope, passes };
}

test('a newer page request ends only the claim to the page', () => {
  const { page, passes } = beginLoad();
  expect(passes()).toEqual({ page: true, request: true, session: true });
  const { state } = beginLatestPageRequest(page.state);
  expect(passes(source(), state)).toEqual({ page: false, request: true, session: true });
});

// Issuing a request raises the generation, which only the request token carries, so the session's
// scope survives. Invalidating the session raises its epoch from 0 to 1, and invalidating all
// raises the shared epoch; both are part of the scope, so both claims end.
test.each<[string, (scopes: TranscriptRequestScopes) => void, request: boolean, session: boolean]>([
  ['a newer request', (scopes) => scopes.issue(source(), 'a'), false, true],
  ['a load around a message', (scopes) => scopes.issue(source(), 'a', 'anchor'), false, true],
  ['a request of another session', (scopes) => scopes.issue(source(), 'b'), true, true],
  ['the invalidation of another session', (scopes) => scopes.invalidate('b'), true, true],
  ['the invalidation of the session', (scopes) => scopes.invalidate('a'), false, false],
  ['the invalidation of all', (scopes) => scopes.invalidate(), false, false],
])('what a load still owns after %s', (_, happen, request, session) => {
  const { scopes, passes } = beginLoad();
  happen(scopes);
  expect(passes()).toEqual({ page: true, request, session });
});

// Nothing is invalidated here: the claims end just because the key computed from the store differs
// from the captured one. A title isn't in that key. The page token knows nothing of the store and
// stays current.
test.each<[string, ScopeSource, owns: boolean]>([
  ['the same scope', source({ projection: { title: 'New' } }), true],
  ['a parent thread', source({ projection: parentThread }), false],
  ['another owner', source({ ownerSessionId: 'o' }), false],
  ['another machine', source({ metadata: { ...here, machineId: 'n' } }), false],
  ['no machine', source({ metadata: null }), false],
  ['another account', source({}, 'you'), false],
])('whether a load still owns a session that now has %s', (_, store, owns) => {
  expect(beginLoad().passes(store)).toEqual({ page: true, request: owns, session: owns });
});

// The key lists account, session, machine, owner and parent thread, with null for a missing owner
// or parent. Without a machine there is no key, so no token is issued, and a null token or scope
// owns nothing.
test('a session names its transcript only while its machine is known', () => {
  const row = { ownerSessionId: 'o', projection: parentThread };
  expect(canonicalReloadScope(source(row), 'a')).toBe('["me","a","m","o","p"]');
  expect(canonicalReloadScope(source(), 'a')).toBe('["me","a","m",null,null]');

  const scopes = new TranscriptRequestScopes();
  const unknown = source({ metadata: null });
  expect(scopes.issue(unknown, 'a')).toBeNull();
  expect(scopes.owns(unknown, 'a', null)).toBe(false);
  expect(scopes.ownsScope(unknown, 'a', scopes.captureScope(unknown, 'a'))).toBe(false);
});

test('a load around a message defers the newest page until it is released or the session is invalidated', () => {
  const scopes = new TranscriptRequestScopes();
  const anchor = () => scopes.issue(source(), 'a', 'anchor');
  const anchored = anchor();
  // The refusal comes before the generation is raised, so the anchored token in the next line is
  // still the current one.
  expect(scopes.issue(source(), 'a')).toBeNull();
  expect(scopes.owns(source(), 'a', anchored)).toBe(true);
  expect(scopes.issue(source(), 'b')).not.toBeNull();
  // Only the kind "page" is held back. An explicit load gets a token and takes over as the newest
  // request, but the hold stays.
  expect(scopes.issue(source(), 'a', 'explicit')).not.toBeNull();

  for (const end of [
    () => scopes.releaseAnchor('a'),
    () => scopes.invalidate('a'),
    () => scopes.invalidate(),
  ]) {
    // Takes the hold anew for each way of ending it, since the round before has removed it.
    anchor();
    expect(scopes.holdsAnchor('a')).toBe(true);
    end();
    expect(scopes.issue(source(), 'a')).not.toBeNull();
  }
});

// Invalidating one session leaves the shared epoch alone; only a call without a session raises it.
test('background work of the account outlives its sessions, but not the sign-in', () => {
  const scopes = new TranscriptRequestScopes();
  const epoch = scopes.captureEpoch();
  scopes.invalidate('a');
  expect(scopes.ownsEpoch(epoch)).toBe(true);
  scopes.invalidate();
  expect(scopes.ownsEpoch(epoch)).toBe(false);
});

test('a session that became another transcript is loaded anew while its lost load still runs', () => {
  const { scopes, scope, passes } = beginLoad();
  const watermark = { updatedAt: 1, seq: 1, lastReplyTurnId: null };
  const running: VisibleLoadInflight = { watermark, followUp: null };
  // The running load is offered for joining only while its scope is owned. Otherwise the gate gets
  // null, as if nothing were under way, and starts a new load.
  const ask = (store: ScopeSource) =>
    requestVisibleLoad(scopes.ownsScope(store, 'a', scope) ? running : null, watermark, {}).action;
  expect(ask(source())).toBe('join');

  const forked = source({ projection: parentThread });
  scopes.invalidate('a');
  expect(ask(forked)).toBe('start');
  // The new token captures the raised session epoch and the forked key, so it owns the session
  // that the first load has lost.
  expect(scopes.owns(forked, 'a', scopes.issue(forked, 'a'))).toBe(true);
  // Back to what it was, it is still not what the first load began with.
  expect(passes()).toMatchObject({ request: false, session: false });
});
