/*
 * Plays the desktop host and its daemon events by hand and checks which pane reports and answers
 * reach the pane store. `world` is what the fake host answers, `listen` registers the source and
 * returns a function that emits events, and `shown` reads what became of a pane. The tests share
 * the stores and module state, so both stores are replaced before each test and the last
 * registration is stopped after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import { desktopHost, stubWindowStorage } from './desktopHost.fixture';
import { capturePaneRecoveryScope, usePaneAuthorityRecovery } from './paneRecovery';
import { registerNativePaneSource, subscribeCefPanePresentationStorage } from './paneSource';
import { useCefBrowserPaneStore } from './paneStore';
import {
  hydrateCanonicalCefPaneWorld,
  ingestRelayedPaneReadModel,
  reconcileCefPaneAuthority,
} from './paneSync';
import { hostTab } from './paneTabs.fixture';

// Vitest hoists this call above the imports, so the factory loads the fixture itself instead of
// using a binding that isn't ready yet.
vi.mock('@/platform/desktopHost', async () => (await import('./desktopHost.fixture')).desktopHostModule);

const WORLD = 'browser_metal_pane_world_state';
const fresh = { storage: storage.getState(), panes: useCefBrowserPaneStore.getState() };

const snapshot = (sessionId: string, presentationRevision: number, changes: object = {}) => ({
  sessionId,
  tabs: [hostTab('x')],
  activeTabId: 'x',
  paneOpen: true,
  presentation: { mode: 'docked' },
  presentationRevision,
  ...changes,
});

let stop = () => {};
let world: { activeSessionId?: string; sessions: object[] };

beforeEach(() => {
  stubWindowStorage();
  desktopHost.reset();
  desktopHost.answer = () => world;
  world = { sessions: [] };
  storage.setState(fresh.storage, true);
  useCefBrowserPaneStore.setState(fresh.panes, true);
  // Has to follow the replacement above, which would wipe it. Reports through a connection count
  // only for conversations of this machine.
  storage.setState({ localMachineId: 'm' });
  const far = { path: '/work', host: 'far', machineId: 'far' };
  storage
    .getState()
    .applySessions([sessionRow(), sessionRow({ id: 'b' }), sessionRow({ id: 'far', metadata: far })]);
});
afterEach(() => stop());

/** What the user sees of a pane. */
function shown(sessionId = 'a') {
  const pane = useCefBrowserPaneStore.getState().bySessionId.get(sessionId);
  return pane && { open: pane.open, tabs: pane.tabs.length };
}

/**
 * Each question for the connection takes the next of `sources`, then null once they are used up.
 * Waiting and emptying the host's log at the end leaves only the requests that a test causes
 * itself.
 */
async function listen(sources: (string | null)[] = ['s1']) {
  const handlers = new Map<string, (event: { payload: unknown }) => void>();
  stop = await registerNativePaneSource(
    (name, handler) => {
      handlers.set(name, handler);
      return () => handlers.delete(name);
    },
    async () => sources.shift() ?? null,
  );
  await settled();
  desktopHost.take();
  return async (event: string, payload: unknown) => {
    handlers.get(event)?.({ payload });
    await settled();
  };
}
const SYNC = 'norvo-browser-pane:tabs-sync';

test('only reports through the connection in use count', async () => {
  const emit = await listen();
  // These four reports fail one condition each: `s0` isn't the connection in use, the second is
  // this computer's own report relayed back, `far` belongs to another machine, and 1.5 isn't a
  // valid revision.
  await emit(SYNC, { paneSource: 's0', payload: snapshot('a', 12) });
  await emit(SYNC, { paneSource: 's1', payload: { ...snapshot('a', 12), _relay_loopback: true } });
  await emit(SYNC, { paneSource: 's1', payload: snapshot('far', 12) });
  await emit(SYNC, { paneSource: 's1', payload: snapshot('a', 1.5) });
  expect([shown(), shown('far')]).toEqual([undefined, undefined]);

  await emit(SYNC, { paneSource: 's1', payload: snapshot('a', 12) });
  expect([shown(), desktopHost.take()]).toEqual([{ open: true, tabs: 1 }, []]);

  await emit('norvo-browser-pane:source-retired', { paneSource: 's1' });
  // `s1` is retired by now, so announcing it again has no effect: the source stays null and
  // revision 13 is dropped.
  await emit('local-daemon:subscriber-ready', { paneSource: 's1' });
  await emit(SYNC, { paneSource: 's1', payload: snapshot('a', 13) });
  expect(shown()).toEqual({ open: false, tabs: 1 });
  await emit('local-daemon:subscriber-ready', { paneSource: 's2' });
  // Revision 1 counts although 12 was applied before, because `s2` is a new connection and isn't
  // measured by the revisions of the old one.
  await emit(SYNC, { paneSource: 's2', payload: snapshot('a', 1) });
  expect(shown()).toEqual({ open: true, tabs: 1 });
});

test('a report from elsewhere leaves the pane closed and causes one request to the host', async () => {
  const emit = await listen([null]);
  // A report without `paneSource` skips the connection check but opens nothing by itself. The
  // host's answer is held back, so both reports arrive while one request is open, and its answer
  // then serves both.
  const host = requestsByHand<[], unknown>();
  desktopHost.answer = () => host.ask();
  await Promise.all([emit(SYNC, snapshot('a', 12)), emit(SYNC, snapshot('a', 13))]);
  expect([shown(), desktopHost.take()]).toEqual([{ open: false, tabs: 1 }, [[WORLD, {}]]]);
  host.next().answer({ sessions: [snapshot('a', 13)] });
  await settled();
  expect(shown()).toEqual({ open: true, tabs: 1 });
});

test('requests that reports cause run one after another, so that each pane gets its answer', async () => {
  world = { sessions: [snapshot('a', 3), snapshot('b', 3)] };
  const emit = await listen([null]);
  // Starting a read makes the guard of the previous one fail, whichever pane it was for. If both
  // requests ran at once, the answer for `a` would be thrown away.
  await Promise.all([emit(SYNC, snapshot('a', 2)), emit(SYNC, snapshot('b', 2))]);
  expect([shown(), shown('b')]).toEqual([
    { open: true, tabs: 1 },
    { open: true, tabs: 1 },
  ]);
});

test('the pane on screen outlives a new conversation, a refreshed profile and a change of the connection', async () => {
  const emit = await listen(['s1', 's2']);
  useCefBrowserPaneStore.getState().applyActiveSessionProjection('a');
  await emit(SYNC, { paneSource: 's1', payload: snapshot('a', 12) });
  // Neither change touches the authority: a conversation that wasn't known before is skipped in
  // the comparison, and the copied profile serializes to the same text.
  storage.getState().applySessions([sessionRow({ id: 'new' })]);
  storage.setState(({ profile }) => ({ profile: { ...profile } }));
  expect([shown(), desktopHost.take()]).toEqual([{ open: true, tabs: 1 }, []]);

  world = { sessions: [snapshot('a', 12)] };
  const isCurrent = capturePaneRecoveryScope('a');
  const far = { path: '/work', host: 'far', machineId: 'far' };
  // Moving `b` to another machine raises the generation that all conversations share, so the guard
  // for `a` fails as well and its pane closes at once. The registration then asks for the
  // connection again, gets `s2`, and the host's answer reopens the pane.
  storage.getState().applySessions([sessionRow({ id: 'b', metadata: far, metadataVersion: 2 })]);
  expect([shown()?.open, isCurrent()]).toEqual([false, false]);
  await settled();
  expect([shown(), useCefBrowserPaneStore.getState().open]).toEqual([{ open: true, tabs: 1 }, true]);
  await emit(SYNC, { paneSource: 's2', payload: snapshot('a', 13, { paneOpen: false }) });
  expect(shown()?.open).toBe(false);
});

test('streamed text causes no work for the panes', async () => {
  await listen();
  const stream = () => storage.setState({ sessionLiveStream: new Map() });
  // Notes who is signed in.
  stream();
  // The spy starts after the first piece, when the text of this profile object is already
  // remembered. The next 1000 pieces leave the profile, machine and sessions untouched, so nothing
  // has to be serialized again.
  const stringify = vi.spyOn(JSON, 'stringify');
  for (let piece = 0; piece < 1000; piece++) stream();
  expect(stringify).not.toHaveBeenCalled();
  stringify.mockRestore();
});

test('of two requests only the answer to the newer one is applied', async () => {
  const host = requestsByHand<[], unknown>();
  desktopHost.answer = () => host.ask();
  const reads = [reconcileCefPaneAuthority('a'), reconcileCefPaneAuthority('b')];
  await settled();
  // Both answers contain both panes, so `a` isn't missing for lack of data: the read for `b` has
  // moved the sequence on, and it applies only its own pane.
  for (const { answer } of host.waiting) answer({ sessions: [snapshot('a', 1), snapshot('b', 1)] });
  expect(await Promise.all(reads)).toEqual([false, true]);
  expect([shown(), shown('b')]).toEqual([undefined, { open: true, tabs: 1 }]);
  expect(usePaneAuthorityRecovery.getState()).toMatchObject({ owner: 'b', status: 'reconciled' });
});

test.each([
  [
    'does not know the pane',
    () => ({ sessions: [snapshot('b', 1)] }),
    'canonical owner snapshot unavailable',
  ],
  ['gives no revision', () => ({ sessions: [snapshot('a', -1)] }), 'canonical owner snapshot unavailable'],
  [
    'fails',
    () => {
      throw new Error('no pane');
    },
    'no pane',
  ],
])('a pane stays closed when its host %s', async (_case, answer, message) => {
  // Opened first, so that the test can tell a pane that was closed from one that was never
  // touched.
  useCefBrowserPaneStore.getState().setSessionOpen('a', true);
  desktopHost.answer = answer;
  expect(await reconcileCefPaneAuthority('a')).toBe(false);
  expect(usePaneAuthorityRecovery.getState()).toEqual({ owner: 'a', status: 'unavailable', message });
  expect(shown()?.open).toBe(false);
});

test('at the start all panes of this computer are read at once, unless the account changes meanwhile', async () => {
  world = { activeSessionId: 'b', sessions: [snapshot('a', 1, { paneOpen: false }), snapshot('b', 1)] };
  const request = hydrateCanonicalCefPaneWorld();
  // The new id changes the serialized profile while the request is under way, so its guard fails
  // and even a complete answer is discarded.
  storage.setState(({ profile }) => ({ profile: { ...profile, id: 'other' } }));
  expect([await request, shown('b')]).toEqual([false, undefined]);

  expect(await hydrateCanonicalCefPaneWorld()).toBe(true);
  expect([shown(), shown('b')]).toEqual([
    { open: false, tabs: 1 },
    { open: true, tabs: 1 },
  ]);
  expect(useCefBrowserPaneStore.getState()).toMatchObject({ activeSessionId: 'b', open: true });
});

test('another machine reports only its own panes', () => {
  const guard = { current: () => true };
  // `far` doesn't own `a`. `m` does, but it is this computer, whose panes aren't accepted by this
  // route. The third call names the right machine, but its guard no longer holds.
  ingestRelayedPaneReadModel(snapshot('a', 1), 'far', guard);
  ingestRelayedPaneReadModel(snapshot('a', 1), 'm', guard);
  ingestRelayedPaneReadModel(snapshot('far', 1), 'far', { current: () => false });
  expect([shown(), shown('far')]).toEqual([undefined, undefined]);
  ingestRelayedPaneReadModel(snapshot('far', 1), 'far', guard);
  expect(shown('far')).toEqual({ open: true, tabs: 1 });
});

test('a hint of another window causes one request, and two windows do not go on notifying each other', async () => {
  world = { sessions: [snapshot('a', 1)] };
  useCefBrowserPaneStore.getState().applyActiveSessionProjection('a');
  for (const id of ['a', 'b']) useCefBrowserPaneStore.getState().setSessionOpen(id, true);
  const target = new EventTarget();
  // A browser sends `storage` events only to the other windows, so the test dispatches them on a
  // target of its own.
  const end = subscribeCefPanePresentationStorage(target as Window);
  const hint = (key: string, newValue: string) =>
    target.dispatchEvent(Object.assign(new Event('storage'), { key, newValue }));
  hint('norvo.cefTheme', '{}');
  // The repeated text for scope `s` is dropped, so revisions 1, 1, 2 cause two requests. The older
  // key below carries no scope and counts under its own name, which makes three.
  for (const revision of [1, 1, 2]) {
    hint('norvo.panePresentation.hint.v4', JSON.stringify({ scope: 's', observation: { revision } }));
  }
  hint('norvo.panePresentation.v2:a', '1');
  // The pane on screen would otherwise slide out and in with everything that is done in the other window.
  expect([shown()?.open, shown('b')?.open]).toEqual([true, false]);
  await settled();
  end();
  hint('norvo.panePresentation.v2:a', '2');
  expect([desktopHost.take().length, shown()?.open, shown('b')?.open]).toEqual([3, true, false]);
});
