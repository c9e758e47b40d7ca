/** Selects the part of a transcript that stays in memory, and finds the stored records that it contains in full. */
import type { DisplayMessage } from '../reducer/reducerTypes';
import { TIMELINE_MAX_VISIBLE_ROWS } from '../transcriptLimits';
import { buildTimelineVisualUnits, type TimelineVisualUnit } from './visualUnits';

export type TimelineWindow = {
  messages: readonly DisplayMessage[];
  trimmedOlder: boolean;
  trimmedNewer: boolean;
  /** The records of which every message is in the window. */
  residentCanonicalIds: ReadonlySet<string>;
};

/** Keeps the newest rows for "latest", else the oldest. */
export function selectTimelineWindow(
  messages: readonly DisplayMessage[],
  direction: 'latest' | 'older',
  options: { maxVisibleRows?: number; foldMemberLimit?: number } = {},
): TimelineWindow {
  const { maxVisibleRows = TIMELINE_MAX_VISIBLE_ROWS, foldMemberLimit } = options;
  const units = buildTimelineVisualUnits(messages, foldMemberLimit);
  const kept =
    direction === 'latest' ? newestUnits(units, maxVisibleRows) : units.slice(0, Math.max(0, maxVisibleRows));
  const [start, end] = spanOf(messages, kept);
  const trimmedOlder = start > 0;
  const trimmedNewer = kept.length > 0 && end < messages.length;
  const window = start === 0 && end === messages.length ? messages : messages.slice(start, end);

  const cutIds = new Set(canonicalIdsOf([...messages.slice(0, start), ...messages.slice(end)]));
  // At a cut edge the oldest record may be there only in part.
  const wholeIds = canonicalIdsOf(window).slice(trimmedOlder ? 1 : 0);
  return {
    messages: window,
    trimmedOlder,
    trimmedNewer,
    residentCanonicalIds: new Set(wholeIds.filter((id) => !cutIds.has(id))),
  };
}

export function newestUnits(
  units: readonly TimelineVisualUnit[],
  count: number,
): readonly TimelineVisualUnit[] {
  return count > 0 ? units.slice(-count) : [];
}

/** Where the units begin and end in the transcript that they were made from. */
export function spanOf(
  messages: readonly DisplayMessage[],
  units: readonly TimelineVisualUnit[],
): [start: number, end: number] {
  const first = units[0]?.messages[0];
  const last = units.at(-1)?.messages.at(-1);
  return first && last ? [messages.indexOf(first), messages.indexOf(last) + 1] : [0, 0];
}

/** The ids of the stored records from which the messages were made. */
export function canonicalIdsOf(messages: readonly DisplayMessage[]): string[] {
  return [...new Set(messages.flatMap((message) => message.realID || []))];
}

/** False for what only this device shows: a message on its way, or a request whose call has no record yet. */
export function isStoredMessage(message: DisplayMessage): message is DisplayMessage & { realID: string } {
  return Boolean(message.realID) && message.meta?.deliveryState === undefined;
}
