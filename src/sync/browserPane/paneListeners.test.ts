/*
 * Runs the registered listeners against a fake desktop host and checks which commands reach it and
 * what the pane store then holds. `register` collects the handlers by event name, and `emit` calls
 * one of them, waits for its work to settle and returns the commands that it caused. Each test
 * starts with a new fake host on which the pane of "a" is open. Within a test the steps build on
 * each other, so their order matters.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LocalDaemonEvent } from '@/platform/localDaemonEvents';
import { createCefPaneBridgeChannel } from '@/platform/paneBridge';
import { storage } from '../store/storage';
import { settled } from '../transcript/windowSync/requestsByHand.fixture';
import { desktopHost } from './desktopHost.fixture';
import { openPanes, startPaneHost } from './paneHost.fixture';
import { forgetNativePane, nativePane } from './paneLifecycle';
import { paneEventSession, registerBrowserPaneListeners } from './paneListeners';
import { buildCefPaneSessionUrl } from './panePages';
import { useCefBrowserPaneStore } from './paneStore';

/**
 * Vitest moves `vi.mock` above the other statements, so what its factories use must be created by
 * `vi.hoisted` to exist in time.
 */
const { sync, probe } = vi.hoisted(() => ({
  sync: { sendMessage: vi.fn(async () => ({ accepted: true })) },
  probe: vi.fn(),
}));
vi.mock('@/platform/desktopHost', async () => (await import('./desktopHost.fixture')).desktopHostModule);
vi.mock('../sync', () => ({ sync }));
vi.mock('../ops/sessionLists', () => ({ machineProbeSession: probe }));

let host: ReturnType<typeof startPaneHost>;
const handlers = new Map<string, (event: LocalDaemonEvent) => void>();
const ends = new Set<() => void>();
const openConversation = vi.fn();

beforeEach(() => {
  vi.stubGlobal('window', { innerWidth: 1280 });
  host = startPaneHost({ open: ['a'] });
  // `nativePane` belongs to its module and outlasts a test; an owner left from the previous one
  // would change what `open` does.
  forgetNativePane();
});
afterEach(() => {
  // Ends what `register` started, above all the bridge receiver, which would otherwise also handle
  // the messages of a later test.
  for (const end of ends) end();
  ends.clear();
  handlers.clear();
  vi.unstubAllGlobals();
  vi.clearAllMocks();
});

async function register() {
  const listen = async (name: string, handler: (event: LocalDaemonEvent) => void) => {
    handlers.set(name, handler);
    return () => {};
  };
  const endWithBridge = (end: () => void) => {
    ends.add(end);
    return end;
  };
  await registerBrowserPaneListeners({ listen, endWithBridge }, openConversation);
  // Drops the commands of the registration itself, so that `emit` returns only those of its own
  // event.
  host.take();
}

async function emit(event: string, payload: unknown) {
  handlers.get(`norvo-browser-pane:${event}`)?.({ payload });
  // The handlers return nothing to wait for: they start their work and catch its errors
  // themselves.
  await settled();
  return host.take();
}

test('only the main window listens', async () => {
  // One label is excluded as a whole, the other by its beginning. The third case has no webview
  // label and is excluded by its path.
  for (const label of ['norvo-browser-chrome', 'norvo-browser-app::1']) {
    vi.stubGlobal('__TAURI_INTERNALS__', { metadata: { currentWebview: { label } } });
    await register();
  }
  vi.stubGlobal('__TAURI_INTERNALS__', undefined);
  vi.stubGlobal('location', { pathname: '/pane/session/a' });
  await register();
  expect(handlers.size).toBe(0);
});

test('the host opens and closes panes, and brings their conversation on screen', async () => {
  await register();
  useCefBrowserPaneStore.getState().applyActiveSessionProjection('a');
  // The empty `displaySessionId` wins over "a", so the event has no conversation and is dropped.
  expect(await emit('open', { displaySessionId: '', sessionId: 'a' })).toEqual([]);
  expect(await emit('open', { sessionId: 'a' })).toContain('create');
  expect([openPanes(), nativePane.owner]).toEqual([['a'], 'a']);

  // A tab id that is no text is ignored: 7 causes no command.
  expect(await emit('switch-tab', { sessionId: 'a', tabId: 7 })).toEqual([]);
  expect(await emit('close-tab', { sessionId: 'a', tabId: 'a' })).toEqual(['send_input']);

  // The blank `paneSessionId` counts as missing, so "a" is used for the tab as well, and " w " is
  // trimmed to "w".
  await emit('focus', { sessionId: 'a', paneSessionId: ' ', wobbaId: ' w ', targetId: 'gone' });
  expect(openConversation).toHaveBeenCalledExactlyOnceWith('a', { wobbaId: 'w' });

  // Without a conversation in the payload it is the active pane, that of "a", that closes.
  expect(await emit('close', {})).toEqual(['set_session_pane_open']);
  expect(openPanes()).toEqual([]);
  await emit('tab-event', { kind: 'session-destroyed', sessionId: 'a' });
  expect([nativePane.owner, useCefBrowserPaneStore.getState().bySessionId.has('a')]).toEqual([null, false]);
});

test('a website opens other websites, and nothing else', async () => {
  await register();
  for (const url of ['', 'norvo-plugin://agent-secrets/panel', 'file:///etc/passwd', 'chrome://settings']) {
    expect(await emit('popup-new-tab', { sessionId: 'a', url })).toEqual([]);
  }
  // An address of the app's own pages is still added as a plain web tab when a website asks for
  // it. The whole command is read here, since `host.take` leaves out the parameters.
  const popup = buildCefPaneSessionUrl('b');
  handlers.get('norvo-browser-pane:popup-new-tab')?.({ payload: { sessionId: 'a', url: popup } });
  await settled();
  expect(desktopHost.take()).toEqual([
    [expect.any(String), expect.objectContaining({ kind: { type: 'web', url: popup } })],
  ]);
});

// The third row skips the number 1, which is no text, and goes on to "o". The second stops at the
// empty text although "s" follows.
test.each([
  [{ displaySessionId: 'd', sessionId: 's' }, 'd'],
  [{ displaySessionId: '', sessionId: 's' }, ''],
  [{ displaySessionId: 1, originSessionId: 'o' }, 'o'],
  [{}, ''],
])('the conversation of %j', (payload, sessionId) => {
  expect(paneEventSession(payload)).toBe(sessionId);
});

test('pages in the pane send their messages, close their tab and open windows through the main window', async () => {
  await register();
  const page = createCefPaneBridgeChannel();
  const post = (kind: string, payload: object) => page?.postMessage({ kind, payload });
  const message = { requestId: 'r', sessionId: 'a', text: 'Yes', images: [], localId: 'm', t: 1 };
  post('send-message', message);
  // The same `requestId` a second time must not send the message again.
  post('send-message', message);
  post('send-message', { ...message, requestId: 'r2', sessionId: 'gone' });
  probe.mockResolvedValue({ kind: 'notFound', machineId: 'm' });
  // The store doesn't have "gone", so its machine is asked, and on `notFound` nothing is sent.
  // Polling is needed because the channel delivers later than `postMessage` returns.
  await expect.poll(() => probe.mock.calls).toEqual([['m', 'gone']]);
  expect(sync.sendMessage).toHaveBeenCalledExactlyOnceWith('a', 'Yes', undefined, [], { localId: 'm' });

  post('engine-popup', { url: 'https://x.example', openerTargetId: 'target-b' });
  await expect.poll(() => host.take()).toEqual(['send_input']);
  post('close-pane-tab', { url: 'https://b.example' });
  const tabs = () => useCefBrowserPaneStore.getState().bySessionId.get('b')?.tabs;
  await expect.poll(tabs).toEqual([]);
  page?.close();
  expect(storage.getState().sessions.has('gone')).toBe(false);
});
