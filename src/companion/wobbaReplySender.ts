/** Sends what the user types into a persona's notification, without opening the app. */
import { forgetLastNotificationResponse, type NotificationResponse } from '@/platform/notifications';
import { authedFetch } from '@/sync/api/authedFetch';
import { getServerUrl } from '@/sync/server/serverConfig';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import {
  buildCompanionSendBody,
  parseWobbaReplyPayload,
  replyTextFromResponse,
  type WobbaReplyPayload,
} from './wobbaReply';

/** Kept outside of components: a change of server mounts them anew, and the system then reports the same response again. */
const handledReplies = new Set<string>();

export function handleReplyResponse(response: NotificationResponse): void {
  const payload = parseWobbaReplyPayload(response.data);
  const text = replyTextFromResponse(response);
  if (!payload || !text) return;
  const key = `${response.notificationId}:${text}`;
  if (handledReplies.has(key)) return;
  handledReplies.add(key);
  // A reload of the JavaScript bundle empties the set, and the system would report this response once more.
  forgetLastNotificationResponse();
  void sendWobbaReplyText(payload, text);
}

/** Resolves to whether the server took the text. Never rejects, and isn't retried. */
export async function sendWobbaReplyText(
  payload: WobbaReplyPayload,
  text: string,
  clientMessageId = newClientMessageId(),
): Promise<boolean> {
  const body = buildCompanionSendBody(payload, text, clientMessageId);
  const serverUrl = getServerUrl();
  if (!body || !serverUrl) return false;
  try {
    const { ok, status } = await authedFetch(
      `${serverUrl}/v1/companion/wobbas/${encodeURIComponent(payload.wobbaId)}/messages`,
      { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) },
    );
    if (!ok) frontendLog(`[companion] reply send failed: ${status}`, 'warn');
    return ok;
  } catch (error) {
    frontendLog(`[companion] reply send error: ${errorText(error)}`, 'warn');
    return false;
  }
}

function newClientMessageId(): string {
  return `ntf-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;
}
