/** The messages from the controlled computer. */
import { isJsonObject, parseJson } from '@/utils/json';
import { MAX_CLIPBOARD_PARTS } from './remoteFrames';

export const STATUS_TOPIC = 'norvo.remote.status';

type ClipboardPart = {
  type: 'clipboard';
  text: string;
  seq: number;
  part: number;
  parts: number;
  /** Whether the computer has shortened the text. */
  truncated: boolean;
};

export type RemoteStatus =
  | { type: 'pong'; seq?: unknown }
  /** The computer has refused the last command. */
  | { type: 'rejected'; reason: string }
  | { type: 'ended' }
  | ClipboardPart
  | { type: 'focus'; editable: boolean }
  | { type: 'clipboard_error'; seq: number; reason: string };

export type RemoteClipboard = { seq: number; text: string; truncated: boolean };

/** Some objects, such as one with a field "toString", can't be converted to a text. */
const plain = (value: unknown) => (typeof value === 'object' ? null : value);
const textOf = (value: unknown) => String(plain(value) ?? '');
const numberOf = (value: unknown) => Number(plain(value)) || 0;

/** Returns null for an invalid message. */
export function decodeStatus(bytes: Uint8Array): RemoteStatus | null {
  const message = parseJson(new TextDecoder().decode(bytes));
  if (!isJsonObject(message)) return null;
  const { type, seq, reason, text } = message;
  switch (type) {
    case 'pong':
      return { type, seq };
    case 'rejected':
      return { type, reason: textOf(reason) };
    case 'ended':
      return { type };
    case 'clipboard':
      if (typeof text !== 'string') return null;
      return {
        type,
        text,
        seq: numberOf(seq),
        part: numberOf(message.part),
        parts: numberOf(message.parts) || 1,
        truncated: !!message.truncated,
      };
    case 'focus':
      return { type, editable: message.editable === true };
    case 'clipboard_error':
      return { type, seq: numberOf(seq), reason: textOf(reason) };
    default:
      return null;
  }
}

/** Joins the parts of a long text. An incomplete text is dropped when a later one begins. */
export class ClipboardReassembler {
  private readonly pending = new Map<number, (string | undefined)[]>();

  push({ seq, text, truncated, part: givenPart, parts: givenParts }: ClipboardPart): RemoteClipboard | null {
    const parts =
      Number.isInteger(givenParts) && givenParts >= 1 ? Math.min(givenParts, MAX_CLIPBOARD_PARTS) : 1;
    const part = Number.isInteger(givenPart) ? givenPart : 0;
    if (part < 0 || part >= parts) return null;

    let texts = this.pending.get(seq);
    if (texts?.length !== parts) {
      if (parts > 1) {
        for (const earlier of this.pending.keys()) if (earlier < seq) this.pending.delete(earlier);
      }
      texts = Array.from({ length: parts }, () => undefined);
      this.pending.set(seq, texts);
    }
    texts[part] = text;
    if (texts.includes(undefined)) return null;
    this.pending.delete(seq);
    return { seq, text: texts.join(''), truncated };
  }
}
