/*
 * Takes notification data and the user's action through parsing, text extraction and body
 * building, and expects null wherever a reply must not be sent.
 */
import { expect, test } from 'vitest';
import { buildCompanionSendBody, parseWobbaReplyPayload, replyTextFromResponse } from './wobbaReply';

const DATA = { type: 'wobba-reply', wobbaId: ' w ', sessionId: 's', wobbaName: ' ', machineId: ' m ' };

/**
 * An action that yields no text is passed on as an empty one, which gives no body.
 */
function answer(data: object, actionId: string, userText: string) {
  const payload = parseWobbaReplyPayload(data);
  return (
    payload && buildCompanionSendBody(payload, replyTextFromResponse({ actionId, userText }) ?? '', 'id')
  );
}

test("only text that was typed into a persona's notification is sent", () => {
  expect(answer(DATA, 'reply', ' Yes ')).toEqual({
    text: 'Yes',
    clientMessageId: 'id',
    source: 'text',
    machineId: 'm',
  });
  expect(answer(DATA, 'reply', ' ')).toBeNull();
  expect(answer(DATA, 'open', 'Yes')).toBeNull();
  // Padding is tolerated around the machine's id, but not in the type.
  expect(answer({ ...DATA, type: ' wobba-reply' }, 'reply', 'Yes')).toBeNull();
  expect(answer({ ...DATA, sessionId: ' ' }, 'reply', 'Yes')).toBeNull();
});
