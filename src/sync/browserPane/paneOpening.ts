/** Opens and closes the pane of a conversation of this computer, for the user and at the desktop host's request. */
import { errorText } from '@/utils/errorText';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { openNativeCefBrowserPane } from './nativePaneOpen';
import { dismissedPaneOwners, paneAdmission, panesBeingOpened } from './paneAdmission';
import { logPane, paneHost } from './paneHost';
import { activeSessionIsOwnedByLocalMachine, forgetPaneClose, nativePane } from './paneLifecycle';
import { markCefBrowserPaneOpenFailed } from './paneNotices';
import { setNativeCefBrowserPaneSessionOpen } from './paneOpenIntent';
import { canonicalPanePageUrl, isWebPageUrl } from './panePages';
import { isPaneAuthorityReady } from './paneScopes';
import { getCefBrowserPaneState, type SessionPaneState } from './paneStore';
import { reconcileCefPaneAuthority } from './paneSync';
import { isPaneUserOpened, setPaneUserOpened } from './paneUserOpened';

const paneOf = (sessionId: string): SessionPaneState | undefined =>
  getCefBrowserPaneState().bySessionId.get(sessionId);

/** Fails if the pane can't open. A web page then opens outside the app, since whoever pressed its link waits for it. */
export async function openPane(sessionId: string, url?: string): Promise<void> {
  const page = url?.trim() ? canonicalPanePageUrl(url) : undefined;
  try {
    await showPane(sessionId, page);
  } catch (error) {
    if (!isWebPageUrl(page) || !isMissed(sessionId)) throw error;
    logPane(`opening the page outside the app: ${errorText(error)}`, 'warn');
    await openExternalUrl(page);
  }
}

/** Whether the user still waits for a pane that didn't open: they have neither closed it nor gone on. */
function isMissed(sessionId: string): boolean {
  const isOnScreen = sessionId === getCefBrowserPaneState().activeSessionId;
  return isOnScreen && isPaneUserOpened(sessionId) && !paneOf(sessionId)?.open;
}

async function showPane(sessionId: string, page: string | undefined): Promise<void> {
  const { activeSessionId, setSessionOpen } = getCefBrowserPaneState();
  const isOnScreen = sessionId === activeSessionId;
  setPaneUserOpened(sessionId, true);
  if (isOnScreen) nativePane.activationGeneration += 1;
  nativePane.closeGeneration += 1;
  forgetPaneClose(sessionId);
  setSessionOpen(sessionId, true);
  if (!isOnScreen) {
    startUnseen(sessionId, page);
    setNativeCefBrowserPaneSessionOpen(sessionId, true).catch(warnOf('open background session'));
    logPane(`recorded pane state for background session=${sessionId} active=${activeSessionId ?? 'none'}`);
    return;
  }

  panesBeingOpened.add(sessionId);
  try {
    await openNativeCefBrowserPane(page, { ensureSessionBrowser: true });
  } catch (error) {
    markCefBrowserPaneOpenFailed(sessionId);
    throw error;
  } finally {
    panesBeingOpened.delete(sessionId);
  }
  if (!paneOf(sessionId)?.open) return;
  // A user who left while the pane opened finds it open on return, so it needs a page to show.
  if (getCefBrowserPaneState().activeSessionId !== sessionId) startUnseen(sessionId, page);
  await setNativeCefBrowserPaneSessionOpen(sessionId, true);
}

function startUnseen(sessionId: string, page?: string): void {
  paneHost.ensureSession(sessionId, page).catch(warnOf('ensure background session'));
}

/** The pane closes here at once; the host hides the native pane when the request arrives. */
export async function closePane(sessionId: string): Promise<void> {
  setPaneUserOpened(sessionId, false);
  panesBeingOpened.delete(sessionId);
  getCefBrowserPaneState().setSessionOpen(sessionId, false);
  // While the pane is being opened, the host would create it again.
  await nativePane.opening?.catch(() => {});
  // The user may have opened it again meanwhile.
  if (!isPaneUserOpened(sessionId)) await setNativeCefBrowserPaneSessionOpen(sessionId, false);
}

/** Closes a pane at the host's request; without a conversation, the pane on screen. */
export async function closeCefBrowserPane(sessionId?: string): Promise<void> {
  const { activeSessionId } = getCefBrowserPaneState();
  const owner = sessionId || activeSessionId;
  if (!owner) return;
  if (sessionId && sessionId === activeSessionId && nativePane.owner && nativePane.owner !== sessionId) {
    logPane(`ignoring close for session=${sessionId} native=${nativePane.owner}`);
    return;
  }
  await closePane(owner);
  if (owner !== activeSessionId) {
    logPane(`recorded close for background session=${owner} active=${activeSessionId ?? 'none'}`);
  }
}

/** The host wants the pane shown: it is, if it belongs to the conversation on screen and was not closed since. */
export async function presentCefBrowserPaneSession(sessionId: string): Promise<void> {
  const owner = sessionId.trim();
  const { activeSessionId, setSessionOpen } = getCefBrowserPaneState();
  if (!owner) return;
  if (owner !== activeSessionId) {
    logPane(
      `ignored daemon browser pane present for background session=${owner} active=${activeSessionId ?? 'none'}`,
    );
    return;
  }
  if (!isPaneAuthorityReady(owner) && !(await reconcileCefPaneAuthority(owner))) return;
  if (dismissedPaneOwners.has(owner) || !paneAdmission.read(owner)?.open) return;
  if (!activeSessionIsOwnedByLocalMachine()) {
    logPane('skipped local present because active session belongs to a remote machine');
    return;
  }
  forgetPaneClose(owner);
  setSessionOpen(owner, true);
  try {
    await openNativeCefBrowserPane(undefined, { requireLiveAttach: true });
  } catch (error) {
    markCefBrowserPaneOpenFailed(owner);
    throw error;
  }
  setNativeCefBrowserPaneSessionOpen(owner, true).catch(warnOf('present pane state'));
}

const warnOf = (what: string) => (error: unknown) => logPane(`${what} failed: ${errorText(error)}`, 'warn');
