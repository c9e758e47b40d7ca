/** Shows the browser of the conversation on screen in the native pane: the one that is there, or a new one. */
import { t } from '@/text';
import { PresentationFailure } from '@/text/presentationFailure';
import { getActiveTheme } from '@/theme/activeTheme';
import { errorText } from '@/utils/errorText';
import { attachNativeCefBrowserPaneSession, ensureNativeCefBrowserPaneSession } from './nativePaneAttach';
import { paneAdmission } from './paneAdmission';
import { sendCefPaneInput } from './paneCommands';
import { clearNativeCefPaneRect, requestCefBrowserPaneRemeasure } from './paneGeometry';
import { logPane, type PaneAttachReply, paneHost } from './paneHost';
import { forgetNativePane, nativePane } from './paneLifecycle';
import { CEF_PANE_DEFAULT_WIDTH } from './paneMetrics';
import { navigateCefPaneIfRequested, switchCefBrowserPaneTab } from './paneNavigation';
import { isPaneAuthorityReady } from './paneScopes';
import { getCefBrowserPaneState } from './paneStore';
import { reconcileCefPaneAuthority } from './paneSync';
import { confirmedActiveTabId } from './paneTabs';
import { cefThemeFromAppTheme } from './paneTheme';

type NativePaneOpenOptions = {
  /** Only a browser that runs is shown, and only when the host wants the pane open. */
  requireLiveAttach?: boolean;
  /** A browser that doesn't run is started. */
  ensureSessionBrowser?: boolean;
};

const FOCUS_RETRY_MS = 250;
const UNKNOWN_WINDOW_WIDTH = 1280;
/** The width that is always left to the app's own part of the window. */
const APP_MIN_WIDTH = 240;

let isOpening = false;

/**
 * The conversation on screen must want its pane open; the opening ends when it no longer does. Fails if there is no
 * browser to show, except with `requireLiveAttach`.
 */
export async function openNativeCefBrowserPane(
  url?: string,
  options: NativePaneOpenOptions = {},
): Promise<void> {
  if (nativePane.opening && isOpening) {
    logPane('re-entrant open detected; not awaiting the in-flight open', 'warn');
  } else if (nativePane.opening) {
    // Two openings ran side by side, and one of them has ended. The other is about to show the pane.
    await nativePane.opening;
    if (!url) return;
    if (nativePane.owner === getCefBrowserPaneState().activeSessionId) {
      return navigateCefPaneIfRequested(url, 'navigate after pending open');
    }
  }
  isOpening = true;
  const opening = openForActiveSession(url, options);
  nativePane.opening = opening;
  try {
    await opening;
  } finally {
    isOpening = false;
    if (nativePane.opening === opening) nativePane.opening = null;
  }
}

/** The pane's share of the window's width, in the form that the host expects. */
export function paneWidthRatio(width: number, windowWidth: number): number {
  return Math.min(0.75, Math.max(0.25, width / Math.max(windowWidth, width + APP_MIN_WIDTH)));
}

async function openForActiveSession(
  url: string | undefined,
  { requireLiveAttach = false, ensureSessionBrowser = false }: NativePaneOpenOptions,
): Promise<void> {
  const { activeSessionId: owner, width: storedWidth, setSessionOpen } = getCefBrowserPaneState();
  if (!owner) {
    logPane('refusing to open a pane without an owning session', 'warn');
    return;
  }
  if (requireLiveAttach && !(await isOpenAtHost(owner))) return;

  const width = storedWidth || CEF_PANE_DEFAULT_WIDTH;
  // A browser may take seconds to start. By then the user may have closed the pane or gone on.
  const isWanted = () => {
    const { activeSessionId, open } = getCefBrowserPaneState();
    return open && activeSessionId === owner;
  };
  const attach = (once = false) =>
    orNothing('attach', attachNativeCefBrowserPaneSession(owner, url, { isWanted, once }));
  const attachOrStart = async () => {
    const target = await attach(ensureSessionBrowser);
    if (target || !ensureSessionBrowser || !isWanted()) return target;
    logPane('ensuring background browser for manual open');
    return (await orNothing('ensure', ensureNativeCefBrowserPaneSession(owner, url))) ? attach() : null;
  };
  const showPage = async (target: PaneAttachReply, logLabel: string) => {
    if (url) await navigateCefPaneIfRequested(url, logLabel, target.url);
    else await switchToRestoredActiveTab(owner);
  };

  if (nativePane.isOpen && nativePane.owner === owner) {
    await paneHost.resize({ width }).catch(() => {});
    const target = await attachOrStart();
    if (!isWanted() || (!target && requireLiveAttach)) return;
    await navigateCefPaneIfRequested(url, 'navigate existing pane', target?.url);
    const focus = { retryMs: FOCUS_RETRY_MS, logLabel: 'focus existing pane' };
    await sendCefPaneInput({ eventType: 'focus' }, focus).catch(() => {});
    return;
  }

  if (nativePane.isOpen) {
    logPane(`retargeting native pane from session=${nativePane.owner ?? 'none'} to session=${owner}`);
    await paneHost.resize({ width }).catch(() => {});
    const target = await attach(ensureSessionBrowser);
    if (!isWanted()) return;
    if (target) {
      nativePane.owner = owner;
      return showPage(target, 'navigate retargeted pane');
    }
    if (requireLiveAttach) return;
  }

  await createNativePane(owner, width);
  Object.assign(nativePane, { isOpen: true, owner });
  const target = await attachOrStart();
  if (!isWanted()) return;
  if (target) return showPage(target, 'navigate attached pane');

  logPane(`not opening session=${owner}: no live browser attach target`);
  if (requireLiveAttach) {
    logPane('keeping pane state open');
    return;
  }
  await paneHost.close().catch(() => {});
  forgetNativePane();
  setSessionOpen(owner, false);
  throw new PresentationFailure('i18nOther.browserUnavailable');
}

/** What this window knows may be out of date. */
async function isOpenAtHost(sessionId: string): Promise<boolean> {
  if (!isPaneAuthorityReady(sessionId) && !(await reconcileCefPaneAuthority(sessionId))) return false;
  return paneAdmission.read(sessionId)?.open === true;
}

async function createNativePane(sessionId: string, width: number): Promise<void> {
  const { innerWidth, innerHeight = 0, devicePixelRatio = 1 } = window;
  const windowWidth = innerWidth || UNKNOWN_WINDOW_WIDTH;
  logPane(
    `creating native pane width=${width} window=${windowWidth}x${innerHeight} scale=${devicePixelRatio}`,
  );
  await clearNativeCefPaneRect(width);
  await paneHost.create({
    sessionId,
    paneWidth: width,
    widthRatio: paneWidthRatio(width, windowWidth),
    theme: cefThemeFromAppTheme(getActiveTheme()),
    loadingText: t('cefBrowser.starting'),
  });
  // When the previous conversation's pane was open too, the layout hasn't changed, and nothing else triggers a
  // measurement.
  requestCefBrowserPaneRemeasure();
}

async function switchToRestoredActiveTab(sessionId: string): Promise<void> {
  const tabId = confirmedActiveTabId(getCefBrowserPaneState().bySessionId.get(sessionId));
  if (tabId) await switchCefBrowserPaneTab(tabId, sessionId).catch(() => {});
}

async function orNothing<Result>(step: string, result: Promise<Result>): Promise<Result | null> {
  try {
    return await result;
  } catch (error) {
    logPane(`${step} failed: ${errorText(error)}`, 'warn');
    return null;
  }
}
