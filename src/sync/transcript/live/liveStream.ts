/** The answer and the thinking of a running turn as they stream in, before the transcript holds them. */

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

export type LiveStreamEvent =
  | { kind: 'stream-start' }
  | { kind: 'text-delta'; text: string; messageId?: string }
  | { kind: 'thinking-delta'; text: string }
  | { kind: 'stream-end' }
  | { kind: 'canonical-message'; messageId?: string }
  | { kind: 'canonical-thinking' }
  | { kind: 'notice'; notice: string }
  | { kind: 'retry-notice'; notice: string }
  | { kind: 'clear-and-finish' }
  | { kind: 'user-transcript'; text: string }
  | { kind: 'user-transcript-clear' };
