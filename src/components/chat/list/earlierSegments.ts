/** Which history of other sessions a conversation shows above its own. */
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { persistedMessageId } from './buildChatRows';

/** How many earlier segments show at first, and how many more with each press. */
export const SEGMENTS_AT_A_TIME = 3;

/** @param segmentIds oldest first */
export function shownSegments(segmentIds: readonly string[], count: number) {
  const hiddenCount = Math.max(0, segmentIds.length - count);
  return { shown: segmentIds.slice(hiddenCount), hiddenCount };
}

/** A parent's messages up to the fork point; all of them when that is not among them. */
export function cutInheritedMessages(
  messages: readonly DisplayMessage[],
  forkPointMessageId: string | null | undefined,
  boundary: string | null | undefined,
): readonly DisplayMessage[] {
  const at = messages.findIndex(
    (message) => message.id === forkPointMessageId || persistedMessageId(message) === forkPointMessageId,
  );
  return at < 0 ? messages : messages.slice(0, boundary === 'before' ? at : at + 1);
}
