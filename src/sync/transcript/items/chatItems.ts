/** Builds the rows of the chat list from a session's display messages. */
import type { DisplayMessage } from '../reducer/reducerTypes';
import { TIMELINE_FOLD_MEMBER_LIMIT } from '../transcriptLimits';
import { foldTimeline } from './timelineFold';
import {
  createToolGroup,
  createToolImageStrip,
  splitFoldRun,
  type ToolGroupItem,
  type ToolImageStrip,
} from './toolGroup';

/** One row of the chat list. */
export type ChatItem = DisplayMessage | ToolGroupItem | ToolImageStrip;

export function buildTimelineChatItems(
  messages: readonly DisplayMessage[],
  foldMemberLimit: number = TIMELINE_FOLD_MEMBER_LIMIT,
): ChatItem[] {
  const items: ChatItem[] = [];
  const takenIds = new Set<string>();
  const add = (item: ToolGroupItem | ToolImageStrip) => {
    items.push(item);
    takenIds.add(item.id);
  };
  for (const fold of foldTimeline(messages)) {
    switch (fold.kind) {
      case 'message':
        items.push(fold.message);
        break;
      case 'steps':
        for (const run of splitFoldRun(fold.messages, foldMemberLimit)) add(createToolGroup(run, takenIds));
        break;
      case 'images':
        add(createToolImageStrip(fold.messages, takenIds));
        break;
    }
  }
  return items;
}

/**
 * Puts the previous objects in the place of equal fresh ones, so that the list draws only what changed. When
 * nothing did, the result is the previous list.
 * @param fresh newly built; it is changed in place
 */
export function reconcileTimelineChatItems(
  previous: readonly ChatItem[],
  fresh: ChatItem[],
): readonly ChatItem[] {
  const previousById = new Map(previous.map((item) => [item.id, item]));
  let changed = previous.length !== fresh.length;
  for (const [index, item] of fresh.entries()) {
    const before = previousById.get(item.id);
    if (before && sameFoldedRow(before, item)) fresh[index] = before;
    changed ||= fresh[index] !== previous[index];
  }
  return changed ? fresh : previous;
}

/** Everything that a folded row tells follows from its members, and those never change in place. */
function sameFoldedRow(a: ChatItem, b: ChatItem): boolean {
  return (
    'messages' in a &&
    'messages' in b &&
    a.kind === b.kind &&
    a.messages.length === b.messages.length &&
    a.messages.every((message, index) => message === b.messages[index])
  );
}

/** The answers that close the user's turns. */
export function collectTurnFinalAgentTextIds(messages: readonly DisplayMessage[]): Set<string> {
  const finalIds = new Set<string>();
  let inTurn = false;
  let candidate: string | null = null;
  for (const message of messages) {
    if (message.kind === 'user-text') {
      if (candidate !== null) finalIds.add(candidate);
      candidate = null;
      inTurn = true;
    } else if (inTurn && message.kind === 'agent-text' && !message.isThinking && !message.isInterim) {
      candidate = message.id;
    }
  }
  if (candidate !== null) finalIds.add(candidate);
  return finalIds;
}
