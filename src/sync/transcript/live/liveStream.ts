/** The answer and the thinking of a running turn as they stream in, before the transcript contains them. */
import type { DisplayMessage } from '../reducer/reducerTypes';

export type LiveStreamState = {
  text: string;
  thinking: string;
  /** Shown in place of the stream: a retry or an agent error. */
  notice: string | null;
  active: boolean;
  /** What the user has said so far in a voice session. */
  userTranscript: string;
  updatedAt: number;
  /** The transcript message to which the streamed text belongs. */
  publicMessageId?: string;
};

export type TextPiece = {
  kind: 'text-delta';
  text: string;
  messageId?: string;
  /** This device has missed what comes before it. */
  followsGap?: boolean;
};

export type LiveStreamEvent =
  | { kind: 'stream-start' }
  | TextPiece
  | { kind: 'thinking-delta'; text: string }
  | { kind: 'stream-end' }
  | { kind: 'canonical-message'; messageId?: string }
  | { kind: 'canonical-thinking' }
  | { kind: 'notice'; notice: string }
  | { kind: 'retry-notice'; notice: string }
  | { kind: 'clear-and-finish' }
  | { kind: 'user-transcript'; text: string }
  | { kind: 'user-transcript-clear' };

export const EMPTY_LIVE_STREAM: LiveStreamState = {
  text: '',
  thinking: '',
  notice: null,
  active: false,
  userTranscript: '',
  updatedAt: 0,
};

/**
 * Only this much of a long stream is kept, from its end, which is what most readers follow. The finished message
 * replaces it in full anyway.
 */
export const LIVE_BUFFER_MAX_CHARS = 32_768;

/** Stands in a streamed text where a part is missing. */
const MISSING_PART = '…';

export const LIVE_USER_ID_PREFIX = 'live:user:';
export const LIVE_THINKING_ID_PREFIX = 'live:thinking:';
export const LIVE_ASSISTANT_ID_PREFIX = 'live:assistant:';

/**
 * Returns the previous state itself if a message arrived that is not the streamed one.
 * @param isReadFurtherUp somebody is reading the part that would be cut off
 */
export function reduceLiveStream(
  previous: LiveStreamState | undefined,
  event: LiveStreamEvent,
  now: number,
  isReadFurtherUp = false,
): LiveStreamState {
  const current = previous ?? EMPTY_LIVE_STREAM;
  const next = { ...current, updatedAt: now };
  switch (event.kind) {
    case 'stream-start':
      return { ...EMPTY_LIVE_STREAM, active: true, userTranscript: current.userTranscript, updatedAt: now };
    case 'text-delta': {
      const { messageId = current.publicMessageId } = event;
      const piece = event.followsGap ? MISSING_PART + event.text : event.text;
      const text = appendPiece(textContinuedBy(event, current), piece, isReadFurtherUp);
      return { ...next, text, publicMessageId: messageId, notice: null, active: true };
    }
    case 'thinking-delta':
      return { ...next, thinking: appendPiece(current.thinking, event.text), notice: null, active: true };
    case 'stream-end':
      return { ...next, thinking: '', active: false };
    case 'canonical-message':
      if (current.publicMessageId !== undefined && event.messageId !== current.publicMessageId)
        return current;
      return { ...next, text: '', publicMessageId: undefined, active: false };
    case 'canonical-thinking':
      return { ...next, thinking: '' };
    case 'notice':
      return { ...EMPTY_LIVE_STREAM, notice: event.notice, updatedAt: now };
    case 'retry-notice':
      return { ...next, notice: event.notice, active: true };
    case 'clear-and-finish':
      return { ...EMPTY_LIVE_STREAM, updatedAt: now };
    case 'user-transcript':
      return { ...next, userTranscript: event.text };
    case 'user-transcript-clear':
      return { ...next, userTranscript: '' };
  }
}

/** The streamed text to which the piece belongs; empty if it begins another message. */
export function textContinuedBy(
  { messageId }: TextPiece,
  { text, publicMessageId = messageId }: LiveStreamState,
): string {
  return messageId === undefined || messageId === publicMessageId ? text : '';
}

/** A text that was kept whole for a reader stays whole: they may go to its end, and back up again. */
function appendPiece(text: string, piece: string, isReadFurtherUp = false): string {
  const appended = text + piece;
  const isKept = isReadFurtherUp || text.length > LIVE_BUFFER_MAX_CHARS;
  return isKept ? appended : appended.slice(-LIVE_BUFFER_MAX_CHARS);
}

/** The rows that a stream adds to the end of a chat, a millisecond apart, so that sorting by time keeps their order. */
export function buildLiveTimelineMessages(
  sessionId: string,
  state: LiveStreamState | null | undefined,
): DisplayMessage[] {
  if (!state) return [];
  const { userTranscript, thinking, text, updatedAt, publicMessageId } = state;
  const rows: DisplayMessage[] = [];
  if (userTranscript) {
    const id = LIVE_USER_ID_PREFIX + sessionId;
    rows.push({ kind: 'user-text', id, createdAt: updatedAt - 1, text: userTranscript });
  }
  if (thinking) {
    const id = LIVE_THINKING_ID_PREFIX + sessionId;
    rows.push({ kind: 'agent-text', id, createdAt: updatedAt, text: thinking, isThinking: true });
  }
  if (text) {
    const id = LIVE_ASSISTANT_ID_PREFIX + sessionId;
    const realID = publicMessageId === undefined ? {} : { realID: publicMessageId };
    rows.push({ kind: 'agent-text', id, ...realID, createdAt: updatedAt + 1, text });
  }
  return rows;
}

export function isLiveMessageId(id: string): boolean {
  return [LIVE_THINKING_ID_PREFIX, LIVE_ASSISTANT_ID_PREFIX, LIVE_USER_ID_PREFIX].some((prefix) =>
    id.startsWith(prefix),
  );
}

export function isLiveStreamEmpty(state: LiveStreamState | null | undefined): boolean {
  return !state || !(state.text || state.thinking || state.userTranscript || state.notice);
}
