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

/** The index of the last inherited message; -1 if there is none. */
function inheritedBoundary(messages: readonly DisplayMessage[], snapshot: Transcript['snapshot']): number {
  const lastId = snapshot?.visibleHistoryMaterialized && snapshot.inheritedVisibleLastMessageId;
  return lastId ? messages.findLastIndex((message) => persistedMessageId(message) === lastId) : -1;
}

/** The items of the inherited messages and those of the fork's own. No tool group may reach across the divider. */
function splitItems(
  { messages, chatItems }: Transcript,
  boundary: number,
): [inherited: readonly ChatItem[], own: readonly ChatItem[]] {
  // Nearly every fork has a message with a row of its own at the boundary, where the items can simply be split.
  const [last, next] = [messages[boundary], messages[boundary + 1]];
  const lastAt = last ? chatItems.indexOf(last) : -1;
  if (lastAt >= 0) return [chatItems.slice(0, lastAt + 1), chatItems.slice(lastAt + 1)];
  const nextAt = next ? chatItems.indexOf(next) : chatItems.length;
  if (nextAt >= 0) return [chatItems.slice(0, nextAt), chatItems.slice(nextAt)];

  // Rows that equal the store's keep its objects.
  const fold = (half: readonly DisplayMessage[]) =>
    reconcileTimelineChatItems(chatItems, buildTimelineChatItems(half));
  return [fold(messages.slice(0, boundary + 1)), fold(messages.slice(boundary + 1))];
}

export function buildChatRows(transcript: Transcript): ChatRows {
  const { messages, chatItems, snapshot, compact } = transcript;
  const shown = (items: readonly ChatItem[]) => (compact ? wobbaImItems(items) : items);
  const boundary = inheritedBoundary(messages, snapshot);
  const lastInherited = messages[boundary];
  if (!lastInherited) return { rows: buildChatData(shown(chatItems)), inheritedIds: NOTHING_INHERITED };

  const [inherited, own] = splitItems(transcript, boundary);
  return {
    rows: buildChatDataWithInherited(shown(inherited), shown(own), lastInherited.createdAt),
    inheritedIds: new Set(messages.slice(0, boundary + 1).map(({ id }) => id)),
  };
}
