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
 * Replaces fresh items by equal previous ones, so that the list renders only what changed. If nothing did, returns the
 * previous list.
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

/** Everything that a folded row shows follows from its members, which are never mutated. */
function sameFoldedRow(a: ChatItem, b: ChatItem): boolean {
  return (
    'messages' in a &&
    'messages' in b &&
    a.kind === b.kind &&
    a.messages.length === b.messages.length &&
    a.messages.every((message, index) => message === b.messages[index])
  );
}

/** The ids of the answers that end the user's turns. */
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
