/** What the reader sees as one row. */
import type { DisplayMessage } from '../reducer/reducerTypes';
import { TIMELINE_FOLD_MEMBER_LIMIT } from '../transcriptLimits';
import { foldTimeline } from './timelineFold';
import { isThinkingMessage, isToolExecutionImageMessage } from './toolClasses';
import { splitFoldRun } from './toolGroup';

/** A message, or a group of steps together with the images made on the way; in the order of the transcript. */
export type TimelineVisualUnit = { messages: readonly DisplayMessage[] };

export function buildTimelineVisualUnits(
  messages: readonly DisplayMessage[],
  foldMemberLimit: number = TIMELINE_FOLD_MEMBER_LIMIT,
): TimelineVisualUnit[] {
  const units: TimelineVisualUnit[] = [];
  let positions: Map<DisplayMessage, number> | undefined;
  const inOrder = (members: DisplayMessage[]) => {
    positions ??= new Map(messages.map((message, position) => [message, position]));
    const positionOf = (message: DisplayMessage) => positions?.get(message) ?? 0;
    return members.sort((a, b) => positionOf(a) - positionOf(b));
  };

  let afterRun = false;
  for (const fold of foldTimeline(messages)) {
    switch (fold.kind) {
      case 'message':
        units.push({ messages: [fold.message] });
        break;
      case 'steps':
        for (const run of splitFoldRun(fold.messages, foldMemberLimit)) units.push({ messages: run });
        break;
      case 'images': {
        const group = afterRun ? units.pop() : undefined;
        units.push({ messages: group ? inOrder([...group.messages, ...fold.messages]) : fold.messages });
        break;
      }
    }
    afterRun = fold.kind === 'steps';
  }
  return units;
}

/** Whether the message shows in a folded row, even if somebody still has to answer it. */
export function isFoldableActivity(message: DisplayMessage): boolean {
  return message.kind === 'tool-call' || isThinkingMessage(message) || isToolExecutionImageMessage(message);
}
