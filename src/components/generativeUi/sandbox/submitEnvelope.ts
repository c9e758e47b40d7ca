/** What a page asks to say to the agent, and the message that the agent then gets. */
import { utf8Length } from '@/sync/socket/payloadBytes';
import { isJsonObject, parseJson } from '@/utils/json';

/** The language of the fenced block that carries an envelope. */
export const SUBMIT_FENCE = 'norvo-submit';

export const MAX_DATA_BYTES = 8192;
export const MAX_TEXT_CHARS = 4000;
export const MAX_LABEL_CHARS = 200;

const ACTION = /^[A-Za-z0-9_.:-]{1,64}$/;

/** Stands before the action of an answer without a label. The agent reads it in every language. */
const SUBMITTED = '提交了 ';

/** Where an answer came from. */
export type SubmitSource =
  | { kind: 'widget'; widgetId: string; messageId?: string; sessionId?: string }
  | { kind: 'file'; path: string; sessionId?: string };

export type SubmitEnvelope = {
  v: 1;
  action: string;
  data: Record<string, unknown>;
  source: SubmitSource;
};

/** What a page wants said: plain words, or an action with its data. */
export type BridgeRequest =
  | { type: 'send'; text: string }
  | { type: 'submit'; action: string; data: Record<string, unknown>; label?: string };

/** Null for what is no request. Words that are too long are cut, data that is too long is refused. */
export function parseBridgeRequest(message: Record<string, unknown>): BridgeRequest | null {
  if (message.type === 'send') {
    const text = trimmed(message.text, MAX_TEXT_CHARS);
    return text ? { type: 'send', text } : null;
  }
  if (message.type !== 'submit') return null;
  const action = trimmed(message.action);
  const data = jsonCopy(message.data === undefined ? {} : message.data);
  if (!ACTION.test(action) || !data) return null;
  const label = trimmed(message.label, MAX_LABEL_CHARS);
  return { type: 'submit', action, data, ...(label && { label }) };
}

function trimmed(value: unknown, maxChars?: number): string {
  return typeof value === 'string' ? value.trim().slice(0, maxChars) : '';
}

function jsonCopy(data: unknown): Record<string, unknown> | null {
  if (!isPlainObject(data)) return null;
  try {
    const json = JSON.stringify(data);
    const copy: unknown = utf8Length(json) <= MAX_DATA_BYTES ? JSON.parse(json) : null;
    return isJsonObject(copy) ? copy : null;
  } catch {
    return null;
  }
}

/** Dates, maps and the like are objects too, and JSON would drop what they hold. */
function isPlainObject(value: unknown): value is Record<string, unknown> {
  return isJsonObject(value) && Object.prototype.toString.call(value) === '[object Object]';
}

/** The message for the agent: a submit's envelope stands in a block below the line that a person reads. */
export function formatBridgeMessage(request: BridgeRequest, source?: SubmitSource): string {
  if (request.type === 'send') return request.text;
  const { action, data } = request;
  const envelope = JSON.stringify({ v: 1, action, data, source });
  return `${readableLine(request)}\n\n\`\`\`${SUBMIT_FENCE}\n${envelope}\n\`\`\``;
}

/** The same message for another conversation, where the user pastes it. */
export const formatCopyPrompt = formatBridgeMessage;

export function readableLine(request: BridgeRequest): string {
  return request.type === 'send' ? request.text : request.label || SUBMITTED + request.action;
}

/** Reads the body of a block back, with all the members that it has. */
export function parseSubmitEnvelope(text: string): SubmitEnvelope | null {
  const read = parseJson(text.trim());
  return isEnvelope(read) ? read : null;
}

function isEnvelope(value: unknown): value is SubmitEnvelope {
  if (!isJsonObject(value) || !isJsonObject(value.source)) return false;
  const { v, action, data, source } = value;
  const isKnownSource = source.kind === 'widget' || source.kind === 'file';
  return v === 1 && typeof action === 'string' && isJsonObject(data) && isKnownSource;
}

/** The same for the same widget at the same place among those of its message. */
export function widgetIdFor(source: string, index: number, hashHex: (bytes: Uint8Array) => string): string {
  return `w-${hashHex(new TextEncoder().encode(source)).slice(0, 12)}-${index}`;
}
