/**
 * Lets the native pane follow the conversation on screen. While a change settles the pane is away, so that the browser of
 * one conversation never stands beside another.
 */
import { errorText } from '@/utils/errorText';
import { asJsonObject } from '@/utils/json';
import { pause } from '@/utils/pause';
import { isTauri } from '@/utils/tauri';
import { storage } from '../store/storage';
import { decidePaneActivation, isAgentDrivingPane, type PaneActivationPolicy } from './activationPolicy';
import { parkNativeCefBrowserPane } from './nativePaneClose';
import { openNativeCefBrowserPane } from './nativePaneOpen';
import { logPane, type PaneSessionStatus, paneHost } from './paneHost';
import { activeSessionIsOwnedByLocalMachine, nativePane } from './paneLifecycle';
import { setNativeCefBrowserPaneSessionOpen } from './paneOpenIntent';
import { getCefBrowserPaneState } from './paneStore';
import { reconcileCefPaneAuthority } from './paneSync';
import { confirmedTabs } from './paneTabs';
import { isPaneUserOpened } from './paneUserOpened';

/**
 * How long a conversation must stay on screen, once its browser is known to be attachable, before
 * its pane is opened.
 */
const SETTLE_MS = 80;

/**
 * Resolves when the old pane is away and the reopening has begun, not when the new pane is
 * visible. A later call makes this one stop at its next check.
 */
export async function activateCefBrowserPaneSession(
  wanted: string | null,
  { policy = 'restore-intent' }: { policy?: PaneActivationPolicy } = {},
): Promise<void> {
  // Raised before the first await, so overlapping calls can tell which is newest: if a takes 1 and
  // b takes 2, a sees the 2 after its wait and leaves the store alone.
  const generation = ++nativePane.activationGeneration;
  const sessionId = await submitPaneActiveSessionIntent(wanted);
  if (generation !== nativePane.activationGeneration) return;
  getCefBrowserPaneState().applyActiveSessionProjection(sessionId);
  if (!isTauri()) return;

  // The number catches a newer activation; the id catches a change pushed by the host, which
  // doesn't raise the number.
  const isCurrent = () =>
    generation === nativePane.activationGeneration && getCefBrowserPaneState().activeSessionId === sessionId;
  await parkNativeCefBrowserPane();
  if (!isCurrent()) return;
  await reconcileCefPaneAuthority(sessionId);
  if (!isCurrent()) return;
  // The host may have shown it meanwhile.
  await parkNativeCefBrowserPane();
  if (!isCurrent()) return;
  // Not awaited, so the caller doesn't wait for a browser; the handler keeps a failure from
  // becoming an unhandled rejection.
  reconcileCefBrowserPaneSessionActivation(sessionId, policy, isCurrent).catch((error) =>
    logPane(`session activation reconcile failed for ${sessionId ?? 'none'}: ${errorText(error)}`, 'warn'),
  );
}

/** The host has changed the active conversation by itself. */
export function handleCefBrowserPaneActiveSessionSync(payload: unknown): void {
  // A payload that is no object is ignored, whereas an object with a missing or blank id means
  // that no conversation is active.
  if (typeof payload !== 'object' || payload === null) return;
  const { sessionId } = asJsonObject(payload);
  const active = typeof sessionId === 'string' && sessionId.trim() ? sessionId : null;
  logPane(`active-session push session=${active ?? 'none'}`);
  getCefBrowserPaneState().applyActiveSessionProjection(active);
}

/** Resolves with the conversation whose pane is active from now on, which the host decides. */
async function submitPaneActiveSessionIntent(sessionId: string | null): Promise<string | null> {
  if (!isTauri()) return sessionId;
  try {
    const chosen = await paneHost.activateSession(sessionId);
    // Null is a real answer, that no conversation is active; only undefined counts as no answer
    // and falls through to the store's value.
    if (chosen !== undefined) return chosen;
  } catch (error) {
    const reason = errorText(error);
    logPane(`could not submit active-session intent session=${sessionId ?? 'none'}: ${reason}`, 'warn');
  }
  return getCefBrowserPaneState().activeSessionId;
}

/** The pane comes back if it was open, and if there is something to show in it. */
async function reconcileCefBrowserPaneSessionActivation(
  sessionId: string | null,
  policy: PaneActivationPolicy,
  isCurrent: () => boolean,
): Promise<void> {
  if (!sessionId || !getCefBrowserPaneState().open) return;
  if (mustCollapse(sessionId, policy)) return collapse(sessionId);
  // The pane stays hidden, but the store keeps it marked as open, unlike after a collapse.
  if (!activeSessionIsOwnedByLocalMachine()) {
    logPane(`active session ${sessionId} is remote; keeping local CEF pane hidden`);
    return;
  }
  const status = await cefBrowserPaneSessionStatus(sessionId);
  if (!isCurrent()) return;
  if (!status.attachable) {
    const reason = status.reason || 'unknown';
    logPane(`not opening switched session=${sessionId}; no live attach target (${reason})`);
    // Closes the pane of the active conversation, which the check above has just shown to be this
    // one. A failed query carries no wish of the host and ends here too.
    if (!status.paneOpen) getCefBrowserPaneState().setOpen(false);
    return;
  }
  await pause(SETTLE_MS);
  // The user may have moved on during the pause. If the browser has ended since the status came,
  // requiring a live one lets the opening end quietly instead of failing and marking the pane
  // closed.
  if (isCurrent()) await openNativeCefBrowserPane(undefined, { requireLiveAttach: true });
}

/**
 * The intent is passed as open because the caller has already left when the pane is closed. A
 * conversation missing from the store counts as not thinking.
 */
function mustCollapse(sessionId: string, policy: PaneActivationPolicy): boolean {
  const thinking = storage.getState().sessions.get(sessionId)?.thinking === true;
  const tabs = confirmedTabs(getCefBrowserPaneState().bySessionId.get(sessionId)?.tabs);
  const userOpened = isPaneUserOpened(sessionId);
  const driving = isAgentDrivingPane({ thinking, tabs });
  return decidePaneActivation({ policy, intentOpen: true, userOpened, driving }) === 'collapse';
}

async function collapse(sessionId: string): Promise<void> {
  logPane(`wobba activation collapses session=${sessionId}: agent is not driving`);
  // The store is changed first, so the pane counts as closed in this window even if the host can't
  // be told.
  getCefBrowserPaneState().setSessionOpen(sessionId, false);
  try {
    await setNativeCefBrowserPaneSessionOpen(sessionId, false);
  } catch (error) {
    logPane(`wobba collapse intent write failed session=${sessionId}: ${errorText(error)}`, 'warn');
  }
}

async function cefBrowserPaneSessionStatus(sessionId: string): Promise<PaneSessionStatus> {
  try {
    return await paneHost.sessionStatus(sessionId);
  } catch (error) {
    // Turns a failure into an ordinary status, so the caller has one path for every pane that
    // can't be attached.
    return { attachable: false, reason: errorText(error) };
  }
}
