/** Lays a session's transcript out as the rows of its chat list. */
import type { Metadata } from '@/sync/session/sessionMetadata';
import {
  buildTimelineChatItems,
  type ChatItem,
  reconcileTimelineChatItems,
} from '@/sync/transcript/items/chatItems';
import type { ToolGroupItem } from '@/sync/transcript/items/toolGroup';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { buildChatData, buildChatDataWithInherited, type ChatRow, wobbaImItems } from './chatRows';

export type ChatRows = {
  rows: readonly ChatRow[];
  /** The messages that a fork took over from its parent. */
  inheritedIds: ReadonlySet<string>;
};

type Transcript = {
  messages: readonly DisplayMessage[];
  chatItems: readonly ChatItem[];
  snapshot: Metadata['contextSnapshot'];
  compact: boolean;
};

const NOTHING_INHERITED: ReadonlySet<string> = new Set();

/** The id under which the machine knows the message. */
export function persistedMessageId({ id, realID }: Pick<DisplayMessage, 'id' | 'realID'>): string {
  return realID || id;
}

export function isToolGroupItem(row: ChatRow): row is ToolGroupItem {
  return row.kind === 'tool-group';
}

/** The index of the last inherited message; -1 when the messages hold none. */
export function inheritedBoundary(
  messages: readonly DisplayMessage[],
  snapshot: Transcript['snapshot'],
): number {
  const lastId = snapshot?.visibleHistoryMaterialized && snapshot.inheritedVisibleLastMessageId;
  return lastId ? messages.findLastIndex((message) => persistedMessageId(message) === lastId) : -1;
}

export function buildChatRows({ messages, chatItems, snapshot, compact }: Transcript): ChatRows {
  const shown = (items: readonly ChatItem[]) => (compact ? wobbaImItems(items) : items);
  const boundary = inheritedBoundary(messages, snapshot);
  const lastInherited = messages[boundary];
  if (!lastInherited) return { rows: buildChatData(shown(chatItems)), inheritedIds: NOTHING_INHERITED };

  // Folded apart, so that no tool group reaches across the divider. The store's own rows are kept where they are equal.
  const fold = (half: readonly DisplayMessage[]) =>
    shown(reconcileTimelineChatItems(chatItems, buildTimelineChatItems(half)));
  const inherited = messages.slice(0, boundary + 1);
  return {
    rows: buildChatDataWithInherited(
      fold(inherited),
      fold(messages.slice(boundary + 1)),
      lastInherited.createdAt,
    ),
    inheritedIds: new Set(inherited.map(({ id }) => id)),
  };
}
