/** Requests a conversation's newest messages: when it is opened, and when a notification about it was tapped. */

import { errorText } from '@/utils/errorText';
import { createKeyedListeners } from '@/utils/listeners';
import { frontendLog } from '@/utils/tauri';
import { cancelMessageJump, messageJumpHoldsTail } from './messageJump';

type SessionHandler = (sessionId: string) => void;

let showSession: SessionHandler = () => {};
let catchUpTapped: SessionHandler = () => {};
const restoreListeners = createKeyedListeners<string>('tail restore');

/** The engine's part in a restore: it brings the transcript up to date. */
export function setSessionTailVisibleHandler(handler: SessionHandler): void {
  showSession = handler;
}

/** Called by the view that shows the session. The listener scrolls to the end of its list. */
export function subscribeSessionTailRestore(sessionId: string, listener: () => void): () => void {
  if (!sessionId) return () => {};
  return restoreListeners.subscribe(sessionId, listener);
}

/** Ignored while the user is being taken to an older message. */
export function requestSessionTailRestore(id: string, now = Date.now()): void {
  const sessionId = id.trim();
  if (!sessionId || messageJumpHoldsTail(sessionId, now)) return;
  cancelMessageJump(sessionId);
  attempt(() => showSession(sessionId));
  restoreListeners.emit(sessionId);
}

export function setPushTapHandler(handler: SessionHandler): void {
  catchUpTapped = handler;
}

export function notePushTapped(sessionId: string): void {
  attempt(() => catchUpTapped(sessionId));
}

/** A handler that throws must not keep a conversation from opening. */
function attempt(run: () => void): void {
  try {
    run();
  } catch (error) {
    frontendLog(`showing a session's newest messages failed: ${errorText(error)}`, 'warn');
  }
}
