/** Connects the native pane with the browser of a conversation, which may have to be started first. */
import { systemClock } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import { pause } from '@/utils/pause';
import { logPane, type PaneAttachReply, paneHost } from './paneHost';

const TARGET_WITHIN_MS = 5_000;
const TARGET_RETRY_MS = 150;
const SOCKET_WITHIN_MS = 12_000;
const SOCKET_RETRY_MS = 250;

/** The errors of a browser that has just been started and has no page yet. */
const NO_TARGET_YET = [
  'No browser target',
  'No live background browser registry',
  'Background browser has no attach control socket',
];
/** Errors that waiting can't solve. */
const FINAL_ERRORS = ['path must be shorter than SUN_LEN', 'has no control socket'];

const holdsOneOf = (text: string, signs: readonly string[]) => signs.some((sign) => text.includes(sign));

type AttachOptions = {
  isWanted: () => boolean;
  /** Tries once, and doesn't wait for a browser that may be starting. */
  once?: boolean;
};

/** Null when the conversation has no browser to show, or when nobody wants to see it any more. */
export async function attachNativeCefBrowserPaneSession(
  sessionId: string,
  url: string | undefined,
  { isWanted, once = false }: AttachOptions,
): Promise<PaneAttachReply | null> {
  const start = systemClock.now();
  for (let attempts = 1; isWanted(); attempts++) {
    const isFirst = attempts === 1;
    try {
      const reply = await paneHost.attachSession(sessionId, url);
      if (reply.attachable) {
        logPane(`attached live browser session=${sessionId} title=${reply.title} url=${reply.url}`);
        return reply;
      }
      const { reason = '' } = reply;
      if (once || !holdsOneOf(reason, NO_TARGET_YET) || systemClock.now() - start >= TARGET_WITHIN_MS) {
        logPane(`session=${sessionId} is not attachable: ${reason || 'unknown'}`);
        return null;
      }
      if (isFirst) logPane(`waiting for the attach target of session=${sessionId}: ${reason}`);
      await pause(TARGET_RETRY_MS);
    } catch (error) {
      const reason = errorText(error);
      if (holdsOneOf(reason, FINAL_ERRORS) || systemClock.now() - start >= SOCKET_WITHIN_MS) throw error;
      if (isFirst) logPane(`waiting for the attach socket of session=${sessionId}: ${reason}`);
      await pause(SOCKET_RETRY_MS);
    }
  }
  return null;
}

/** Starts the conversation's browser, if it has none. False when it could not be started. */
export async function ensureNativeCefBrowserPaneSession(sessionId: string, url?: string): Promise<boolean> {
  const { attachable, reason, title, url: page } = await paneHost.ensureSession(sessionId, url);
  if (attachable) logPane(`ensured live browser session=${sessionId} title=${title} url=${page}`);
  else logPane(`session=${sessionId} did not produce an attach target: ${reason || 'unknown'}`, 'warn');
  return attachable;
}
