/*
 * Switches conversations against a fake desktop host and checks which pane ends up on screen, in
 * the native pane's record as well as in the pane store. Each test begins without a native pane,
 * while the host holds open panes for a, b and c and the store has already learned of them. Time
 * is faked, so a pane comes back only when the clock is moved on. An entry in the host's refusals
 * replaces its answer to one command, with another reply or with an error.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { withEntry } from '@/utils/mapEntries';
import { storage } from '../store/storage';
import { decidePaneActivation, paneHasAgentDrivenTab } from './activationPolicy';
import { activateCefBrowserPaneSession } from './paneActivation';
import { openPanes, startPaneHost } from './paneHost.fixture';
import { forgetNativePane, nativePane } from './paneLifecycle';
import { useCefBrowserPaneStore } from './paneStore';
import { hydrateCanonicalCefPaneWorld } from './paneSync';
import { tabRow } from './paneTabs.fixture';
import { setPaneUserOpened } from './paneUserOpened';

vi.mock('@/platform/desktopHost', async () => (await import('./desktopHost.fixture')).desktopHostModule);

let host: ReturnType<typeof startPaneHost>;

beforeEach(async () => {
  vi.useFakeTimers();
  // Opening a pane reads the window's width to work out the pane's share; height and scale have
  // defaults there.
  vi.stubGlobal('window', { innerWidth: 1280 });
  host = startPaneHost({ open: ['a', 'b', 'c'] });
  forgetNativePane();
  await hydrateCanonicalCefPaneWorld();
  // Throws away the commands recorded during loading, so that a test sees only its own.
  host.take();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Shows a conversation, and waits until the pane has followed. */
async function show(sessionId: string | null, policy?: 'driving-only') {
  await activateCefBrowserPaneSession(sessionId, { policy });
  // The activation resolves before the pane is reopened; 100 ms cover the 80 ms that the reopening
  // waits.
  await vi.advanceTimersByTimeAsync(100);
}

const isActiveOpen = () => useCefBrowserPaneStore.getState().open;

test('of several conversations that are shown one after another only the last gets its pane', async () => {
  // All three calls take their number before the first answer arrives, so a and b find a newer one
  // and stop before creating anything.
  await Promise.all([show('a'), show('b'), show('c')]);
  expect([nativePane.owner, isActiveOpen()]).toEqual(['c', true]);
  expect(host.take().filter((command) => command === 'create')).toHaveLength(1);

  await show(null);
  expect([nativePane.isOpen, isActiveOpen()]).toEqual([false, false]);
});

test('beside a persona only a pane comes back that the user opened or an agent works in', async () => {
  // The user didn't open this pane and no agent works in it, so it is closed at the host too, not
  // just hidden.
  await show('a', 'driving-only');
  expect([nativePane.isOpen, host.open.has('a'), openPanes()]).toEqual([false, false, ['b', 'c']]);

  setPaneUserOpened('b', true);
  await show('b', 'driving-only');
  setPaneUserOpened('b', false);
  expect(nativePane.owner).toBe('b');

  const { sessions } = storage.getState();
  const working = sessions.get('c');
  // Whether an agent is driving is judged from the thinking flag and the tabs together, so the
  // test prepares both.
  if (working) storage.setState({ sessions: withEntry(sessions, 'c', { ...working, thinking: true }) });
  host.driver = 'agent';
  await show('c', 'driving-only');
  expect(nativePane.owner).toBe('c');
});

test('a pane without a browser stays away, and is given up unless its host still wants it open', async () => {
  // The host still wants this pane open, so the store keeps it open although nothing can be shown.
  host.refuse.set('session_status', { attachable: false, reason: 'gone', paneOpen: true });
  await show('a');
  expect([nativePane.isOpen, isActiveOpen()]).toEqual([false, true]);
  // A failed query says nothing of the host's wish, which counts as closed.
  host.refuse.set('session_status', new Error('no answer'));
  await show('b');
  expect([nativePane.isOpen, isActiveOpen()]).toEqual([false, false]);
});

test('the host decides which conversation is active; without its answer nothing changes', async () => {
  host.refuse.set('activate_session', { activeSessionId: 'b' });
  await show('a');
  expect(useCefBrowserPaneStore.getState().activeSessionId).toBe('b');
  // Without an answer the active conversation in the store is used again, here b from the step
  // before.
  host.refuse.set('activate_session', new Error('busy'));
  await show('c');
  expect(useCefBrowserPaneStore.getState().activeSessionId).toBe('b');
});

// A closed pane stays closed whatever else holds; the last two rows differ only in whether an
// agent is driving.
test.each([
  [{ policy: 'restore-intent', intentOpen: false, userOpened: true, driving: true }, 'keep-closed'],
  [{ policy: 'restore-intent', intentOpen: true, userOpened: false, driving: false }, 'restore'],
  [{ policy: 'driving-only', intentOpen: true, userOpened: false, driving: false }, 'collapse'],
  [{ policy: 'driving-only', intentOpen: true, userOpened: false, driving: true }, 'restore'],
] as const)('%j: %s', (pane, decision) => {
  expect(decidePaneActivation(pane)).toBe(decision);
});

test('an agent drives only a live page that the host has confirmed', () => {
  const driven = (changes: object) =>
    paneHasAgentDrivenTab([tabRow('x', 0, { driver: 'agent', ...changes })]);
  expect([{}, { pending: true }, { state: { type: 'opening' } }, { driver: 'user' }].map(driven)).toEqual([
    true,
    false,
    false,
    false,
  ]);
});
