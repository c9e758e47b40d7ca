/** Computes the place of a fence in its conversation, and whether the fence still exists. */
import { storage } from '@/sync/store/storage';
import type { SessionMessages } from '@/sync/store/types';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import type { A2uiFence, A2uiSurfaceStore, FencePlace } from './a2uiSurfaceStore';

type Transcript = Pick<
  SessionMessages,
  'messages' | 'hasNewerMessages' | 'isCachePlaceholder' | 'isRewritten'
>;

/** Applies a block's fence to the surfaces of its session. Returns the function to call when the block unmounts. */
export function joinConversation(
  store: A2uiSurfaceStore,
  sessionId: string | undefined,
  written: Omit<A2uiFence, 'place'>,
): () => void {
  const transcript = () => (sessionId ? storage.getState().sessionMessages.get(sessionId) : undefined);
  const fence = { ...written, place: fencePlace(transcript(), written.messageId, written.text) };
  if (fence.messages.length > 0) store.applyFence(fence);
  return () => {
    const now = transcript();
    // When a message was rewound, so were all that followed.
    if (isFenceGone(now, fence)) store.dropFences((known) => isFenceGone(now, known));
  };
}

/** Uses the sequence number if there is one, since the machine's clock may be set back. */
const placeOf = ({ seq, createdAt }: DisplayMessage) => seq ?? createdAt;

/**
 * The message's place, its index among the messages with the same place, and the fence's position in the text. A
 * message that isn't part of the transcript yet, such as a streamed one, comes after the newest.
 */
export function fencePlace(
  transcript: Pick<Transcript, 'messages'> | undefined,
  messageId: string | undefined,
  text: string,
): FencePlace {
  const messages = transcript?.messages ?? [];
  const index = messages.findIndex((message) => isOrHolds(message, messageId));
  const message = messages[index];
  if (!message) {
    const newest = messages.at(-1);
    return [newest ? placeOf(newest) : 0, Number.POSITIVE_INFINITY];
  }
  const first = messages.findIndex((other) => placeOf(other) === placeOf(message));
  return [placeOf(message), index - first, textOf(message).indexOf(text)];
}

/** Whether the fence was rewound or edited away. A message outside the loaded window still exists. */
export function isFenceGone(transcript: Transcript | undefined, fence: A2uiFence): boolean {
  const { messageId, text } = fence;
  const [place = 0, number = 0, offset = -1] = fence.place;
  if (!messageId || !Number.isFinite(number)) return false;
  if (!transcript || transcript.isCachePlaceholder || transcript.isRewritten) return false;
  const { messages, hasNewerMessages } = transcript;
  const message = messages.find((other) => isOrHolds(other, messageId));
  if (message) return offset >= 0 && !textOf(message).includes(text);
  const [first, last] = [messages[0], messages.at(-1)];
  if (!first || !last) return false;
  return place > placeOf(first) && (!hasNewerMessages || place < placeOf(last));
}

function isOrHolds(message: DisplayMessage, id: string | undefined): boolean {
  if (message.id === id) return true;
  return message.kind === 'tool-call' && message.children.some((child) => isOrHolds(child, id));
}

function textOf(message: DisplayMessage): string {
  return 'text' in message ? message.text : '';
}
