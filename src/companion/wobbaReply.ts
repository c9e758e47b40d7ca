/** Notifications from a persona that can be answered without opening the app. */
import { isJsonObject } from '@/utils/json';
import { trimmedField } from '@/utils/trimmedField';

export const WOBBA_REPLY_CATEGORY = 'wobba-reply';
/** The action with a text field. */
export const WOBBA_REPLY_ACTION_REPLY = 'reply';
export const WOBBA_REPLY_ACTION_OPEN = 'open';

export type WobbaReplyPayload = {
  type: typeof WOBBA_REPLY_CATEGORY;
  wobbaId: string;
  sessionId: string;
  wobbaName?: string;
  machineId?: string;
};

export function parseWobbaReplyPayload(data: unknown): WobbaReplyPayload | null {
  if (!isJsonObject(data) || data.type !== WOBBA_REPLY_CATEGORY) return null;
  const [wobbaId, sessionId, wobbaName, machineId] = ['wobbaId', 'sessionId', 'wobbaName', 'machineId'].map(
    (name) => trimmedField(data, name),
  );
  if (!wobbaId || !sessionId) return null;
  return {
    type: data.type,
    wobbaId,
    sessionId,
    ...(wobbaName && { wobbaName }),
    ...(machineId && { machineId }),
  };
}

export function replyTextFromResponse(response: { actionId: string; userText?: string }): string | null {
  return (response.actionId === WOBBA_REPLY_ACTION_REPLY && response.userText?.trim()) || null;
}

/** The body of the request that sends the answer to the persona. Null for an empty answer. */
export function buildCompanionSendBody(
  { machineId }: Pick<WobbaReplyPayload, 'machineId'>,
  text: string,
  clientMessageId: string,
) {
  if (!text.trim()) return null;
  return { text: text.trim(), clientMessageId, source: 'text', ...(machineId && { machineId }) };
}
