/** Decides whether a transcript's window may grow with the messages that arrive or must be cut back. */
import type { DisplayMessage } from '../reducer/reducerTypes';
import { TIMELINE_MAX_VISIBLE_ROWS, TIMELINE_VISIBLE_BUBBLE_PAGE_SIZE } from '../transcriptLimits';
import { canonicalIdsOf, selectTimelineWindow, type TimelineWindow } from './timelineWindow';
import { buildTimelineVisualUnits } from './visualUnits';

/** How far a window that follows live messages outgrows its limit, so that not every message cuts it. */
export const TIMELINE_LIVE_GROWTH_SLACK_ROWS = TIMELINE_VISIBLE_BUBBLE_PAGE_SIZE;

export type IncrementalWindowInput = {
  existing: readonly DisplayMessage[];
  /** The existing messages with the new ones among them. */
  merged: readonly DisplayMessage[];
  direction: 'latest' | 'older';
  limits?: { maxVisibleRows?: number; slackRows?: number; foldMemberLimit?: number };
};

export function selectIncrementalTimelineWindow(input: IncrementalWindowInput): TimelineWindow {
  const { existing, merged, direction, limits = {} } = input;
  const {
    maxVisibleRows = TIMELINE_MAX_VISIBLE_ROWS,
    slackRows = TIMELINE_LIVE_GROWTH_SLACK_ROWS,
    foldMemberLimit,
  } = limits;

  const hasGrown = merged.length !== existing.length;
  if (
    hasGrown &&
    (direction !== 'latest' || hasMoreRows(merged, maxVisibleRows + slackRows, foldMemberLimit))
  ) {
    return selectTimelineWindow(merged, direction, { maxVisibleRows, foldMemberLimit });
  }
  return {
    messages: merged,
    trimmedOlder: false,
    trimmedNewer: false,
    residentCanonicalIds: new Set(canonicalIdsOf(merged)),
  };
}

/** Each row has at least one message, so that most lists are too short for their rows to be counted. */
function hasMoreRows(messages: readonly DisplayMessage[], limit: number, foldMemberLimit?: number): boolean {
  return messages.length > limit && buildTimelineVisualUnits(messages, foldMemberLimit).length > limit;
}
