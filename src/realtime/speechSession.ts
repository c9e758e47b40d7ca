/** The interface between dictation and whatever records speech. */

/** Receives all that was recognised of the take so far, and at its end the final text. */
export type TranscriptionCallback = (text: string, isFinal: boolean) => void;

/** Credentials of the outside speech service, the fallback when the server can't transcribe a take. */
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
  /** Resolves once other features may use the microphone. Never rejects. */
  releaseAudio?(): Promise<void>;
  /** Transcribes the kept take again. */
  retryLastStop?(options: { signal?: AbortSignal }): Promise<void>;
  hasPendingRetry?(): boolean;
  clearPendingRetry?(): void;
  /** Only for a session with an agent that talks back. */
  sendTextMessage?(text: string): void;
};
