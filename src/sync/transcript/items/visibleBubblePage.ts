/** Counts how many rows a newly loaded page adds to the screen, and cuts the page to the wanted number. */
import type { DisplayMessage } from '../reducer/reducerTypes';
import { mergeDisplayMessages } from './mergeMessages';
import { newestUnits, spanOf } from './timelineWindow';
import { buildTimelineVisualUnits } from './visualUnits';

export function probeVisibleBubblePage(
  page: readonly DisplayMessage[],
  target: number,
  resident: readonly DisplayMessage[] = [],
): { complete: boolean; visibleBubbles: number } {
  const visibleBubbles = rowCount(mergeDisplayMessages(page, resident)) - rowCount(resident);
  return { complete: visibleBubbles >= target, visibleBubbles };
}

/** Selects as many of the newest candidates as add the wanted number of rows; all of them if they don't suffice. */
export function selectVisibleBubblePage(
  candidates: readonly DisplayMessage[],
  target: number,
  resident: readonly DisplayMessage[] = [],
): readonly DisplayMessage[] {
  const units = buildTimelineVisualUnits(candidates);
  const wantedRows = rowCount(resident) + target;
  for (let budget = Math.min(target, units.length); budget < units.length; budget++) {
    const page = candidates.slice(...spanOf(candidates, newestUnits(units, budget)));
    if (rowCount(mergeDisplayMessages(page, resident)) >= wantedRows) return page;
  }
  return candidates;
}

function rowCount(messages: readonly DisplayMessage[]): number {
  return buildTimelineVisualUnits(messages).length;
}
