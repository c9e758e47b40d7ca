/** The messages that a machine writes on the user's side during and after a voice call with a persona. */
import { t } from '@/text';
import type { DisplayMessage } from '../../transcript/reducer/reducerTypes';

/** `duration` in minutes and seconds, as "12:05". */
export type CallRecord = { duration: string; callSessionId: string; summary: string };

/** `label` is its line in a list, `at` the time of the message that holds it. */
export type ListedCallRecord = CallRecord & { at: number; label: string };

export type SummarySection = { title: string; items: string[] };

/** What the user told the persona to do during a call. */
export type PhoneDelegation = { words: string; callSessionId: string | null };

const CALL_RECORD = /^\[通话记录\] 时长 (\d+:\d\d) ([\w.:-]{1,128})[^\S\n]*(?:\n|$)/;
const DELEGATION_TAG = /^\[电话(?:\s+([\w.:-]{1,128}))?\]/;
const HEADING = /[:：]$/;
const NOTHING_ASSIGNED = /^[(（]这通电话没有交办/;
/** Summaries speak of "the user", who is the one that reads them. */
const THE_USER = '用户';

export function parseCallRecord(text: string): CallRecord | null {
  const [header, duration, callSessionId] = CALL_RECORD.exec(text) ?? [];
  if (!header || !duration || !callSessionId) return null;
  return { duration, callSessionId, summary: text.slice(header.length).trim() };
}

export function callSummaryPoints({ summary }: CallRecord): string[] {
  return summary
    .split('\n')
    .map((line) => line.replace(/^\s*[-•]/, '').trim())
    .filter((line) => line && !HEADING.test(line) && !NOTHING_ASSIGNED.test(line))
    .map((line) => line.replaceAll(THE_USER, t('i18nFinal.historicalYou')));
}

export function callLineLabel(record: CallRecord): string {
  const { duration } = record;
  const [summary] = callSummaryPoints(record);
  return summary
    ? t('i18nWobba.callSummary', { duration, summary })
    : t('i18nWobba.callDuration', { duration });
}

/** The newest call first. The latest record of a call counts. */
export function listCallRecords(messages: readonly DisplayMessage[]): ListedCallRecord[] {
  const byCall = new Map<string, CallRecord & { at: number }>();
  for (const message of messages) {
    const record = message.kind === 'user-text' && parseCallRecord(message.text);
    if (!record) continue;
    byCall.delete(record.callSessionId);
    byCall.set(record.callSessionId, { ...record, at: message.createdAt });
  }
  return [...byCall.values()].reverse().map((record) => ({ ...record, label: callLineLabel(record) }));
}

/** A line that ends in a colon opens a section. */
export function sectionsFromSummary(summary: string): SummarySection[] {
  const sections: SummarySection[] = [];
  for (const written of summary.split('\n')) {
    const line = written.trim();
    if (!line) continue;
    if (line.length > 1 && HEADING.test(line)) {
      sections.push({ title: line.slice(0, -1), items: [] });
      continue;
    }
    const item = line.replace(/^[-•]\s*/, '');
    if (!item || /^（.*）$/.test(item)) continue;
    if (sections.length === 0) sections.push({ title: t('i18nWobba.summary'), items: [] });
    sections.at(-1)?.items.push(item);
  }
  return sections.filter(({ items }) => items.length > 0);
}

/** The calls whose record stands among the messages. */
export function callRecordIdsIn(messages: readonly DisplayMessage[]): ReadonlySet<string> {
  return new Set(
    messages.flatMap((message) =>
      message.kind === 'user-text' ? (parseCallRecord(message.text)?.callSessionId ?? []) : [],
    ),
  );
}

export function parsePhoneDelegationWithCall(text: string): PhoneDelegation | null {
  const [tag, callSessionId = null] = DELEGATION_TAG.exec(text) ?? [];
  const words = tag && text.slice(tag.length).trim();
  return words ? { words, callSessionId } : null;
}

export function parsePhoneDelegation(text: string): string | null {
  return parsePhoneDelegationWithCall(text)?.words ?? null;
}
