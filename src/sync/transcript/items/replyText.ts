/**
 * The texts of replies: the excerpt of the answered message, and the quotes for machines that don't support replies.
 */
import type { ReplyTo } from '../records/messageMeta';
import { onOneLine } from './toolStepText';

export type { ReplyTo };

/** The message that is answered, with its text as it is shown. */
export type ReplySource = { messageId: string; text: string };

/** In code points, without the ellipsis. */
const EXCERPT_CHARS = 100;
export const MESSAGE_REPLY_CAPABILITY = 'message-reply.v1';

/** How far a cut moves back to leave a word whole. */
const WORD_LOOKBACK_CHARS = 16;
const LEGACY_REPLY = /^回复消息 (\S+)：\n((?:>[^\n]*(?:\n|$))+)\n*/;
const FAILED_TASK = /^\[Task Failed\]([^\n]*)/;

export function excerptOf(text: string | null | undefined): string {
  const line = onOneLine(text ?? '');
  // No code point takes more than two units, and the text may be very long.
  const characters = [...line.slice(0, 2 * (EXCERPT_CHARS + 1))];
  if (characters.length <= EXCERPT_CHARS) return line;
  const splitsWord = /^[A-Za-z0-9]{2}$/.test(characters.slice(EXCERPT_CHARS - 1, EXCERPT_CHARS + 1).join(''));
  const space = splitsWord ? characters.lastIndexOf(' ', EXCERPT_CHARS - 1) : -1;
  const cut = space >= EXCERPT_CHARS - WORD_LOOKBACK_CHARS ? space : EXCERPT_CHARS;
  return `${characters.slice(0, cut).join('').trimEnd()}…`;
}

export function replyToOf(source: ReplySource): ReplyTo | null {
  const excerpt = excerptOf(source.text);
  if (!excerpt) return null;
  const messageId = source.messageId.trim();
  return messageId ? { messageId, excerpt } : { excerpt };
}

export function legacyQuoteText({ excerpt }: ReplyTo, body: string): string {
  return `> ${excerpt}\n\n${body}`;
}

export function quoteReply(source: ReplySource, body: string): string {
  const replyTo = replyToOf(source);
  return replyTo ? legacyQuoteText(replyTo, body) : body;
}

/** The form in which older clients wrote a reply: a line that names the message, the quote, and the body. */
export function parseLegacyReplyText(
  text: string | null | undefined,
): { messageId: string; excerpt: string; body: string } | null {
  const [head, messageId, quote] = LEGACY_REPLY.exec(text ?? '') ?? [];
  const excerpt = excerptOf(quote?.replace(/^> ?/gm, ''));
  return text && head && messageId && excerpt ? { messageId, excerpt, body: text.slice(head.length) } : null;
}

/** The notice of a failed background task ends its first line with the id of the task's session. */
export function failedTaskSessionId(text: string): string | null {
  const id = FAILED_TASK.exec(text)?.[1]?.trim().split(/\s+/).at(-1);
  return id && /^[\w.:-]{1,128}$/.test(id) ? id : null;
}
