/**
 * Sends what the user types into a persona's notification, without opening the app. The system may end the app before the
 * server has answered, so the words are first kept on the device, with the id under which every try sends them.
 */
import { watchAppState } from '@/platform/appState';
import {
  getLastNotificationResponse,
  type NotificationResponse,
  onNotificationResponse,
  startAppForResponses,
} from '@/platform/notifications';
import { authedFetch } from '@/sync/api/authedFetch';
import { onAnyMachineReturn, onServerReturn } from '@/sync/machines/machineReturns';
import { getServerUrl } from '@/sync/server/serverConfig';
import { takeResponse } from '@/sync/settings/handledResponses';
import { deleteUnsentText, loadUnsentTexts, saveUnsentText } from '@/sync/settings/persistence';
import { AsyncLock } from '@/utils/AsyncLock';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import {
  buildCompanionSendBody,
  parseWobbaReplyPayload,
  replyTextFromResponse,
  type WobbaReplyPayload,
} from './wobbaReply';

/** The server may be busy, or the token have expired. */
const MAY_PASS: ReadonlySet<number> = new Set([401, 408, 429]);

const sending = new AsyncLock();

/** For as long as the app runs. */
export function listenForReplies(): void {
  onNotificationResponse(handleReplyResponse);
  // The reply that started the app came before anybody listened.
  const first = getLastNotificationResponse().then(
    (response) => response && handleReplyResponse(response),
    () => {},
  );
  const retry = () => void sendKeptReplies();
  retry();
  onServerReturn(retry);
  onAnyMachineReturn(retry);
  // A phone gives an app that it has woken for a reply only seconds.
  watchAppState((isActive) => isActive && retry());
  startAppForResponses(() => first.then(sendKeptReplies)).catch((error) =>
    frontendLog(`[companion] no start for replies: ${errorText(error)}`, 'warn'),
  );
}

export function handleReplyResponse(response: NotificationResponse): void {
  const payload = parseWobbaReplyPayload(response.data);
  const text = replyTextFromResponse(response);
  if (!payload || !text || !takeResponse(`${response.notificationId}:${text}`)) return;
  const { sessionId, wobbaId, machineId } = payload;
  const id = newClientMessageId();
  saveUnsentText({ sessionId, id, text, keptAt: Date.now(), reply: { wobbaId, machineId } });
  void sendKeptReplies();
}

export function sendKeptReplies(): Promise<void> {
  return sending.inLock(async () => {
    for (const { reply, ...unsent } of keptReplies()) {
      // A sign-out deletes them.
      const isKept = () => keptReplies().some(({ id }) => id === unsent.id);
      if (!isKept()) continue;
      const isTaken = await sendWobbaReplyText(reply, unsent.text, unsent.id);
      if (isTaken) deleteUnsentText(unsent);
      // The persona may be gone. From now on the words count as those of a failed message.
      if (isTaken === false && isKept()) saveUnsentText(unsent);
    }
  });
}

function keptReplies() {
  return loadUnsentTexts().flatMap(({ reply, ...unsent }) => (reply ? { ...unsent, reply } : []));
}

/** Resolves to whether the server took the text, and to null if another try may tell. Never rejects. */
export async function sendWobbaReplyText(
  payload: Pick<WobbaReplyPayload, 'wobbaId' | 'machineId'>,
  text: string,
  clientMessageId = newClientMessageId(),
): Promise<boolean | null> {
  const body = buildCompanionSendBody(payload, text, clientMessageId);
  const serverUrl = getServerUrl();
  if (!body || !serverUrl) return null;
  try {
    const { ok, status } = await authedFetch(
      `${serverUrl}/v1/companion/wobbas/${encodeURIComponent(payload.wobbaId)}/messages`,
      {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(body),
        // The id prevents a second message.
        repeatable: true,
      },
    );
    if (!ok) frontendLog(`[companion] reply send failed: ${status}`, 'warn');
    return ok || (status < 500 && !MAY_PASS.has(status) ? false : null);
  } catch (error) {
    frontendLog(`[companion] reply send error: ${errorText(error)}`, 'warn');
    return null;
  }
}

function newClientMessageId(): string {
  return `ntf-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;
}
