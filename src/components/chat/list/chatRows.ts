/** The rows of the chat list, oldest first: the session's chat items, and the two rows that the list adds to them. */
import type { SessionMessages } from '@/sync/store/types';
import type { ChatItem } from '@/sync/transcript/items/chatItems';
import { toolNameOf } from '@/sync/transcript/items/toolClasses';
import { PLAN_TOOLS } from '@/sync/transcript/items/toolStep';
import type { AgentTextMessage } from '@/sync/transcript/reducer/reducerTypes';

export const LIVE_TAIL_SENTINEL_ID = '__live_tail_sentinel__';
export const INHERITED_DIVIDER_ID = 'inherited-history-divider';

/** A placeholder for whatever is streaming. It never changes, so that streaming never changes the rows. */
export const LIVE_TAIL_SENTINEL: AgentTextMessage = {
  kind: 'agent-text',
  id: LIVE_TAIL_SENTINEL_ID,
  createdAt: Number.MAX_SAFE_INTEGER,
  text: '',
};

type InheritedDivider = { kind: 'inherited-divider'; id: string; createdAt: number };

export type ChatRow = ChatItem | InheritedDivider;

export function buildChatData(items: readonly ChatItem[]): ChatRow[] {
  return [...items, LIVE_TAIL_SENTINEL];
}

/** @param createdAt of the last inherited message */
export function buildChatDataWithInherited(
  inherited: readonly ChatItem[],
  own: readonly ChatItem[],
  createdAt: number,
): ChatRow[] {
  return [
    ...inherited,
    { kind: 'inherited-divider', id: INHERITED_DIVIDER_ID, createdAt },
    ...buildChatData(own),
  ];
}

/** The row before which messages are missing, since the window doesn't reach the newest; null if it does. */
export function rowAfterGap(transcript: SessionMessages | undefined): string | null {
  if (!transcript?.hasNewerMessages) return null;
  const { messages, newestRowId } = transcript;
  const last = messages.findLastIndex(({ realID }) => realID === newestRowId);
  // Only what the user has sent since stands behind the gap.
  return (last >= 0 && messages[last + 1]?.id) || LIVE_TAIL_SENTINEL_ID;
}

export function isInheritedDividerItem(row: ChatRow): row is InheritedDivider {
  return row.kind === 'inherited-divider';
}

export function isLiveTailSentinel(row: ChatRow): boolean {
  return row.id === LIVE_TAIL_SENTINEL_ID;
}

/** True for the agent's updates of its plan, unless one waits for the user's permission. */
export function isWobbaProcessRow(row: ChatItem): boolean {
  return (
    row.kind === 'tool-call' && PLAN_TOOLS.has(toolNameOf(row)) && row.tool.permission?.status !== 'pending'
  );
}

/** What a persona's chat shows of the items; the same list when that is all of them. */
export function wobbaImItems(items: readonly ChatItem[]): readonly ChatItem[] {
  return items.some(isWobbaProcessRow) ? items.filter((item) => !isWobbaProcessRow(item)) : items;
}

export function segmentNeedsReload(
  segment: { isLoaded: boolean; isSyncing: boolean; messageCount: number } | null,
): boolean {
  return !segment || (!segment.isLoaded && !segment.isSyncing && segment.messageCount === 0);
}

/** True once the header of an expanded tool group has scrolled out of sight. Both are in window coordinates. */
export function shouldShowToolGroupCollapseButton(
  headerRect: { bottom: number },
  viewportRect: { top: number },
): boolean {
  return headerRect.bottom <= viewportRect.top;
}
