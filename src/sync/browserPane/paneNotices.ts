/** Applies what the desktop host reports of its native pane, which the user can also close there. */
import { dismissedPaneOwners, paneAdmission } from './paneAdmission';
import { forgetNativePane, forgetPaneClose, nativePane, takeExpectedNativeClose } from './paneLifecycle';
import { isPaneAuthorityReady } from './paneScopes';
import { getCefBrowserPaneState } from './paneStore';

/** A pane that the host has opened by itself is taken over, unless it was closed on purpose. */
export function markCefBrowserPaneNativeOpened(sessionId?: string): void {
  const { activeSessionId: owner, open, setOpen } = getCefBrowserPaneState();
  // The notice can come when the user has gone on already: the pane would stand beside another conversation.
  if (sessionId && sessionId !== owner) return;
  if (owner) {
    if (!isPaneAuthorityReady(owner) || paneAdmission.read(owner)?.dismissed) return;
    if (dismissedPaneOwners.has(owner) && !open) return;
    forgetPaneClose(owner);
  }
  nativePane.isOpen = true;
  nativePane.owner = owner;
  setOpen(true);
}

export function markCefBrowserPaneNativeClosed(sessionId?: string): void {
  const { activeSessionId, setOpen, setSessionOpen } = getCefBrowserPaneState();
  const owner = sessionId || nativePane.owner || activeSessionId;
  if (!owner || owner === nativePane.owner) forgetNativePane();
  if (!owner) setOpen(false);
  else if (!takeExpectedNativeClose(owner)) setSessionOpen(owner, false);
}

export function markCefBrowserPaneOpenFailed(sessionId?: string): void {
  const { activeSessionId, setOpen, setSessionOpen } = getCefBrowserPaneState();
  const owner = sessionId || activeSessionId;
  if (owner) setSessionOpen(owner, false);
  else setOpen(false);
  if (!owner || owner === nativePane.owner) forgetNativePane();
}
