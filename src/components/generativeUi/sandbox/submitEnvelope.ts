/** A page's request to send an answer, and the message that the agent then receives. */
import { utf8Length } from '@/sync/socket/payloadBytes';
import { isJsonObject, parseJson } from '@/utils/json';
import { withFencesClosed } from '@/utils/markdownFences';

/** The language of the fenced block that contains an envelope. */
export const SUBMIT_FENCE = 'norvo-submit';

export const MAX_DATA_BYTES = 8192;
export const MAX_TEXT_CHARS = 4000;
export const MAX_LABEL_CHARS = 200;

const ACTION = /^[A-Za-z0-9_.:-]{1,64}$/;

/** Precedes the action of an answer without a label. The agent reads this in every language. */
const SUBMITTED = '提交了 ';

/** The source of an answer. `hidden` lists the data that the user has typed into hidden fields. */
export type SubmitSource =
  | {
      kind: 'widget';
      widgetId: string;
      messageId?: string;
      sessionId?: string;
      hidden?: readonly string[];
    }
  | { kind: 'file'; path: string; sessionId?: string };

/** Identifies the page for as long as the app runs. */
export function pageIdOf(source: SubmitSource): string {
  return JSON.stringify(source);
}

export type SubmitEnvelope = {
  v: 1;
  action: string;
  data: Record<string, unknown>;
  source: SubmitSource;
};

/** A page's request: plain text, or an action with its data. */
export type BridgeRequest =
  | { type: 'send'; text: string }
  | { type: 'submit'; action: string; data: Record<string, unknown>; label?: string };

/** Returns null for an invalid request. A text that is too long is cut, and data that is too large is refused. */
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

/** Excludes dates, maps and the like, whose content would be missing in JSON. */
function isPlainObject(value: unknown): value is Record<string, unknown> {
  return isJsonObject(value) && Object.prototype.toString.call(value) === '[object Object]';
}

/** Builds the message for the agent. The envelope of an action is in a block below the readable line. */
export function formatBridgeMessage(request: BridgeRequest, source?: SubmitSource): string {
  if (request.type === 'send') return request.text;
  const { action, data } = request;
  const envelope = JSON.stringify({ v: 1, action, data, source });
  // What the user has typed may open a block of code, which would take in the envelope.
  return `${withFencesClosed(readableLine(request))}\n\n\`\`\`${SUBMIT_FENCE}\n${envelope}\n\`\`\``;
}

/** The user pastes the same message into another conversation. */
export const formatCopyPrompt = formatBridgeMessage;

export function readableLine(request: BridgeRequest): string {
  return request.type === 'send' ? request.text : request.label || SUBMITTED + request.action;
}

/** Reads the content of such a block, with all members that it has. */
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

/** Returns the same id for the same widget at the same index in its message. */
export function widgetIdFor(source: string, index: number, hashHex: (bytes: Uint8Array) => string): string {
  return `w-${hashHex(new TextEncoder().encode(source)).slice(0, 12)}-${index}`;
}
