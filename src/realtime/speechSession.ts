/** What dictation asks of whatever records speech. */

/** Gets all that was recognised of the take so far, and at its end the final text. */
export type TranscriptionCallback = (text: string, isFinal: boolean) => void;

/** Credentials of the outside speech service, on which a take falls back when the server can't transcribe it. */
export type NlsCredentials = { token: string; appkey: string };

export type SpeechToTextSession = {
  /** Begins a take. Fails when the microphone can't be opened. */
  start(options: { nls: NlsCredentials | null }): Promise<void>;
  /**
   * Ends the recording and hands the take's text to the current transcription callback. Fails when the take can't be
   * transcribed; its sound is then kept for another try.
   */
  stop(options: { signal?: AbortSignal }): Promise<void>;
  /** Whether it is recording. */
  isActive(): boolean;
  /** Completes once other features may use the microphone. Never fails. */
  releaseAudio?(): Promise<void>;
  /** Transcribes the kept take again. */
  retryLastStop?(options: { signal?: AbortSignal }): Promise<void>;
  hasPendingRetry?(): boolean;
  clearPendingRetry?(): void;
  /** For a session with an agent that talks back. A recorder has none. */
  sendTextMessage?(text: string): void;
};
