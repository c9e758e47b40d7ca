/** Handles what the desktop host requests of the app's main window for its browser panes. */
import { webviewLabel } from '@/platform/desktopWindow';
import type { ListenLocalDaemon } from '@/platform/localDaemonEvents';
import { isCefPaneRoute } from '@/platform/paneBridge';
import { errorText } from '@/utils/errorText';
import { isWebLink } from '@/utils/externalLinks';
import { asJsonObject } from '@/utils/json';
import { frontendLog } from '@/utils/tauri';
import { handleCefBrowserPaneActiveSessionSync } from './paneActivation';
import { startPaneBridgeReceiver } from './paneBridgeReceiver';
import { requestCefBrowserPaneRemeasure } from './paneGeometry';
import { logPane, paneHost } from './paneHost';
import { forgetNativePane, nativePane } from './paneLifecycle';
import { switchCefBrowserPaneTab } from './paneNavigation';
import { markCefBrowserPaneNativeClosed, markCefBrowserPaneNativeOpened } from './paneNotices';
import { closeCefBrowserPane, presentCefBrowserPaneSession } from './paneOpening';
import { registerNativePaneSource } from './paneSource';
import { getCefBrowserPaneState } from './paneStore';
import { handleCefBrowserPaneTabsSync, hydrateCanonicalCefPaneWorld } from './paneSync';
import { closeCefBrowserPaneTab, focusCefBrowserPaneTarget, newTabInCefBrowserPane } from './paneTabActions';

/** Where the host's events come from, for as long as someone wants them. */
export type PaneEventBridge = {
  listen: ListenLocalDaemon;
  /** Calls the function at the latest when the bridge ends. */
  endWithBridge(end: () => void): () => void;
};

/** Brings a conversation on screen. */
type OpenConversation = (sessionId: string, hints: { wobbaId?: string }) => void;

type Payload = Readonly<Record<string, unknown>>;

const CHROME_WEBVIEW = 'norvo-browser-chrome';
/**
 * Only the beginning of the label, as in `norvo-browser-app::1`; `startsWith` therefore matches
 * every one of these webviews.
 */
const APP_PAGE_WEBVIEWS = 'norvo-browser-app::';

/**
 * Keeps an empty text as it is, whereas `filledText` trims and turns a blank one into undefined,
 * so that a fallback after `??` applies.
 */
const textOf = (value: unknown): string | undefined => (typeof value === 'string' ? value : undefined);
const filledText = (value: unknown): string | undefined => textOf(value)?.trim() || undefined;

/** The first text counts, also an empty one, which means none. */
export function paneEventSession({ displaySessionId, sessionId, originSessionId }: Payload) {
  // With `??` only a value that is no text passes the turn on: `{ displaySessionId: 1, sessionId:
  // 's' }` gives "s". With `||` an empty text would wrongly fall through to the next field.
  return textOf(displaySessionId) ?? textOf(sessionId) ?? textOf(originSessionId) ?? '';
}

/**
 * Registers one listener after another and resolves when all are in place. An error inside the
 * `try` is logged instead of thrown; it skips the remaining steps, while listeners registered
 * before it stay until the bridge ends.
 */
export async function registerBrowserPaneListeners(
  bridge: PaneEventBridge,
  openConversation: OpenConversation,
): Promise<void> {
  const label = webviewLabel();
  // Other webviews run this code too. If they listened as well, one event from the host would be
  // handled several times.
  if (label === CHROME_WEBVIEW || label.startsWith(APP_PAGE_WEBVIEWS) || isCefPaneRoute()) {
    frontendLog(`Skipping norvo-browser-pane listeners in webview=${label}`, 'debug');
    return;
  }
  const listen = (event: string, handle: (payload: unknown) => void) =>
    bridge.listen(`norvo-browser-pane:${event}`, ({ payload }) => handle(payload));
  // Started before the first `await`, so messages from pages in the pane don't have to wait for
  // the host's listeners.
  bridge.endWithBridge(startPaneBridgeReceiver());

  try {
    for (const [event, handle] of paneEvents(openConversation)) {
      // The handlers read fields straight from the payload, so it is made an object first.
      await listen(event, (payload) => handle(asJsonObject(payload)));
    }
    bridge.endWithBridge(await registerNativePaneSource(bridge.listen, paneHost.subscriptionSource));
    // Listens before the world is loaded, so that a change of conversation during the loading
    // isn't missed. This handler receives the payload as it came.
    await listen('active-session', handleCefBrowserPaneActiveSessionSync);
    // Has its own `catch`: without it a failed loading would also prevent the `remeasure` listener
    // below.
    await hydrateCanonicalCefPaneWorld().catch(logged('Failed to hydrate canonical browser pane world'));
    // May arrive before anything on screen can measure; the request is then kept until a callback
    // is registered.
    await listen('remeasure', requestCefBrowserPaneRemeasure);
    frontendLog('📥 norvo-browser-pane open/close/native-close/tab-event listeners registered', 'debug');
  } catch (error) {
    logged('Failed to register norvo-browser-pane listeners')(error);
  }
}

/**
 * Pairs each event with its handler. The handlers return nothing, so each one that starts
 * asynchronous work must catch its failure itself, or it would end as an unhandled rejection.
 */
function paneEvents(
  openConversation: OpenConversation,
): [event: string, handle: (payload: Payload) => void][] {
  const present = (what: string, failure: string) => (payload: Payload) => {
    const sessionId = paneEventSession(payload);
    if (sessionId) presentCefBrowserPaneSession(sessionId).catch(logged(failure));
    else
      frontendLog(
        `Ignoring session-less browser pane ${what} from daemon: a pane requires an owning session`,
        'debug',
      );
  };
  /** For events that name one tab of one conversation. */
  const withTab =
    (run: (tabId: string, sessionId: string) => Promise<void>, failure: string) => (payload: Payload) => {
      const sessionId = paneEventSession(payload);
      const tabId = textOf(payload.tabId);
      // Both must be filled texts; an event with a numeric `tabId`, for example, is dropped
      // without a log line. Note that the tab comes before the conversation in the arguments of
      // `run`.
      if (sessionId && tabId) run(tabId, sessionId).catch(logged(failure));
    };

  return [
    ['open', present('open', 'Failed to present CEF browser pane from daemon event')],
    ['new-tab', present('new-tab', 'Failed to present CEF browser pane tab from daemon event')],
    [
      'popup-new-tab',
      (payload) => {
        // A missing address becomes an empty text, which is refused below like any other that is
        // no web link.
        const url = textOf(payload.url) ?? '';
        // A website chose the address: files and the pages of the app, its plugins and the browser are not for it.
        if (!isWebLink(url)) return;
        // `isWebPage` keeps the tab a web tab even if the address is that of one of the app's own
        // pages, which would otherwise be opened as an app tab.
        newTabInCefBrowserPane(url, paneEventSession(payload), { origin: 'daemon', isWebPage: true }).catch(
          logged('Failed to add CEF browser pane popup tab'),
        );
      },
    ],
    ['focus', (payload) => focusPane(payload, openConversation)],
    [
      'close',
      (payload) => {
        const failure = 'Failed to close CEF browser pane from daemon event';
        // The id may be empty here and is passed on all the same, unlike for `open`: a `close`
        // that names no conversation still has a pane to close.
        closeCefBrowserPane(paneEventSession(payload)).catch(logged(failure));
      },
    ],
    [
      'switch-tab',
      withTab(switchCefBrowserPaneTab, 'Failed to switch CEF browser pane tab from daemon event'),
    ],
    ['close-tab', withTab(closeCefBrowserPaneTab, 'Failed to close CEF browser pane tab from daemon event')],
    ['native-closed', ({ sessionId }) => markCefBrowserPaneNativeClosed(textOf(sessionId))],
    ['native-open', ({ sessionId }) => markCefBrowserPaneNativeOpened(textOf(sessionId))],
    ['tab-event', handleCefBrowserPaneTabEvent],
  ];
}

/** Shows the conversation, and beside it the page that is meant. */
function focusPane(payload: Payload, openConversation: OpenConversation): void {
  const sessionId = paneEventSession(payload);
  if (!sessionId) return;
  // A failure to open the conversation is only logged, so that the tab is focused nevertheless.
  try {
    openConversation(sessionId, { wobbaId: filledText(payload.wobbaId) });
  } catch (error) {
    logged('Failed to open conversation for pane focus')(error);
  }
  // The page may belong to another conversation than the one brought on screen; without a filled
  // `paneSessionId` it is the same one.
  focusCefBrowserPaneTarget(filledText(payload.paneSessionId) ?? sessionId, textOf(payload.targetId)).catch(
    logged('Failed to focus pane tab'),
  );
}

function handleCefBrowserPaneTabEvent(event: Payload): void {
  const sessionId = textOf(event.sessionId);
  if (sessionId && event.kind === 'session-destroyed') {
    // Only when the native pane shows this very conversation; the end of another one must not make
    // the window forget a pane that is still open.
    if (sessionId === nativePane.owner) forgetNativePane();
    getCefBrowserPaneState().removeSession(sessionId);
  } else if (sessionId && event.kind === 'sync') {
    handleCefBrowserPaneTabsSync(event);
  } else {
    // Also reached by events without a conversation, whatever their kind; they change nothing.
    logPane(`ignored legacy tab-event kind=${event.kind} tab=${event.tabId ?? 'none'}`, 'debug');
  }
}

/**
 * This constant exists only once the module has been evaluated, which is enough because the
 * functions above use it when they are called.
 */
const logged = (what: string) => (error: unknown) => frontendLog(`${what}: ${errorText(error)}`, 'warn');
