/** Reads an event as an email, if it is one. */
import { formatMoment } from '@/text/formatMoment';
import { isJsonObject, textOf } from '@/utils/json';
import type { ExternalSourceEvent } from './externalSourceDelivery';
import { htmlToText } from './htmlToText';

export type EmailView = {
  subject: string;
  from: string | null;
  date: string | null;
  preview: string;
  previewTruncated: boolean;
  /** File names. */
  attachments: string[];
  hasAttachment: boolean;
  /** The mail's id in its mailbox. */
  id: string | null;
  folder: string;
};

const PREVIEW_MAX_CHARS = 300;
/** A date as mail headers or ISO 8601 write it, with its year and time zone. Others could be read as another day. */
const WHOLE_DATE = /^(?:\d{4}-|.*[a-z]{3} \d{4}\b).*\d:\d\d.*(?:Z|GMT|[+-]\d\d:?\d\d)\b/i;
const MAIL_FIELDS = ['has_attachment', 'uid', 'messageId', 'bodyType', 'preview'];

export function emailView({ value: mail, source }: ExternalSourceEvent): EmailView | null {
  if (!isJsonObject(mail) || typeof mail.subject !== 'string' || !('from' in mail)) return null;
  if (!MAIL_FIELDS.some((field) => field in mail) && !source?.toLowerCase().includes('email')) return null;

  const files: unknown[] = Array.isArray(mail.attachments) ? mail.attachments : [];
  const attachments = files.flatMap((file) => (isJsonObject(file) && textOf(file.filename)) || []);
  const id = typeof mail.id === 'string' ? mail.id : [mail.id, mail.uid].find((id) => typeof id === 'number');
  return {
    subject: mail.subject,
    from: addressText(Array.isArray(mail.from) ? mail.from[0] : mail.from),
    date: dateText(textOf(mail.date)),
    ...previewOf(mail),
    attachments,
    hasAttachment: mail.has_attachment === true || attachments.length > 0,
    id: id === undefined ? null : String(id),
    folder: textOf(mail.mailbox) || textOf(mail.folder) || 'INBOX',
  };
}

function previewOf(mail: Record<string, unknown>) {
  const preview = textOf(mail.preview).trim();
  const body = textOf(mail.body);
  if (preview || !body.trim()) return { preview, previewTruncated: mail.previewTruncated === true };
  const characters = [...(mail.bodyType === 'html' ? htmlToText(body) : body).replace(/\s+/g, ' ').trim()];
  return {
    preview: characters.slice(0, PREVIEW_MAX_CHARS).join(''),
    previewTruncated: characters.length > PREVIEW_MAX_CHARS || mail.bodyTruncated === true,
  };
}

function dateText(date: string): string | null {
  return (WHOLE_DATE.test(date) && formatMoment(date)) || date || null;
}

function addressText(from: unknown): string | null {
  if (!isJsonObject(from)) return textOf(from).trim() || null;
  const name = textOf(from.name).trim();
  const address = [from.addr, from.address, from.email].map((text) => textOf(text).trim()).find(Boolean);
  return name && address && name !== address ? `${name} <${address}>` : name || address || null;
}
