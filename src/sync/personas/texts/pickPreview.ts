/** The last message of a persona as one plain line, and when it was written, for lists to pick a persona from. */

import { clockTime } from '@/utils/clockTime';
import { isJsonObject, parseJson } from '@/utils/json';
import { inLedgerOrder } from '@/utils/ledgerOrder';
import { parseAttachmentPathPrefix } from '../../attachments/pathLines';
import type { NewestMessage } from '../../ops/sessionLists';
import { parseShareMessage } from '../../share/shareMessage';
import { excerptWithSkillNames, splitSkillBlocks, withSkillNames } from '../../submissions/skillBlocks';

/** `at` in epoch ms. */
export type PickPreview = { text: string; at: number | null };

/** How many of the newest messages are read to find one with words in it. */
export const PICK_PREVIEW_ROWS = 12;

const LINE_MAX_CHARS = 80;
const DAY_MS = 86_400_000;

/** These have one wording, whatever the language. */
const SHARED = '[分享]';
const FILES = '[文件]';
const YESTERDAY = '昨天';

/**
 * The preview that the lists already contain: the persona's own wins over its conversation's, even when it is blank.
 */
export function resolveInlinePickPreview(
  first: { text: string; at?: number | null } | null | undefined,
  second: { text: string; at?: number | null } | null | undefined,
  at: number | null | undefined,
): PickPreview | null {
  const preview = first ?? second;
  if (preview?.text.trim()) {
    return {
      text: shorten(plainPreviewLine(excerptWithSkillNames(preview.text))),
      at: preview.at ?? at ?? null,
    };
  }
  return at ? { text: '', at } : null;
}

export function pickPreviewFromRows(rows: readonly NewestMessage[]): PickPreview | null {
  const newestFirst = [...rows].sort((a, b) => inLedgerOrder(b, a));
  for (const row of newestFirst) {
    const line = plainPreviewLine(previewRowText(row) ?? '');
    if (line) return { text: shorten(line), at: row.createdAt ?? null };
  }
  return null;
}

/** Null for a message without words, such as the use of a tool. */
export function previewRowText({ text, role }: NewestMessage): string | null {
  if (!text?.trim()) return null;
  return role === 'user' ? userText(text) : agentText(text);
}

export function plainPreviewLine(text: string): string {
  return text
    .replace(/```[\s\S]*?```/g, ' ')
    .replace(/!?\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/[`*_~]+/g, '')
    .replace(/^\s{0,3}(?:#{1,6}|>|[-+]|\d+[.)])\s+/gm, '')
    .replaceAll('|', ' ')
    .replace(/\s+/g, ' ')
    .trim();
}

/** The time of day for today, the date for earlier days. */
export function formatPickTime(at: number | null | undefined, now: number = Date.now()): string {
  if (!at || !Number.isFinite(at)) return '';
  const date = new Date(at);
  const days = Math.round((midnight(new Date(now)) - midnight(date)) / DAY_MS);
  if (days <= 0) return clockTime(date);
  if (days === 1) return YESTERDAY;
  const [year, month, day] = [date.getFullYear(), date.getMonth() + 1, date.getDate()];
  return year === new Date(now).getFullYear() ? `${month}月${day}日` : [year, month, day].join('/');
}

/** What an agent writes is kept as a record; only its plain replies have a message. */
function agentText(text: string): string | null {
  const record = parseJson(text);
  if (record === undefined) return text;
  const content = isJsonObject(record) ? record.content : null;
  const data = isJsonObject(content) ? content.data : null;
  if (!isJsonObject(data) || data.type !== 'message') return null;
  return typeof data.message === 'string' && data.message.trim() ? data.message : null;
}

function userText(text: string): string {
  const share = parseShareMessage(text);
  if (share) return [SHARED, share.prompt].filter(Boolean).join(' ');
  const { paths, rest } = parseAttachmentPathPrefix(text);
  const { names, words } = splitSkillBlocks(rest);
  const shown = withSkillNames(names, words).replace(/\r?\n/g, ' ');
  return shown || (paths.length > 0 ? FILES : text.trim());
}

function shorten(line: string): string {
  return line.length > LINE_MAX_CHARS ? `${line.slice(0, LINE_MAX_CHARS - 1)}…` : line;
}

function midnight(date: Date): number {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime();
}
