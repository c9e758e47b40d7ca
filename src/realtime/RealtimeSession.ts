/**
 * Dictation, as the controls see it: one take at a time for the whole app, whose state stands in the store.
 *
 * STAND-IN: there is no recorder yet, so this answers as a device on which none is registered. Nothing starts, and there
 * is nothing to stop, retry or dismiss.
 */

/** Gets all that was recognised of the take so far, and at its end the final text. */
export type TranscriptionCallback = (text: string, isFinal: boolean) => void;

/** A stop must have taken this long before a press on a microphone cancels it. */
export const FINISHING_CANCEL_UNLOCK_MS = 3000;

/** What records speech; null on a device that can't. */
export function getVoiceSession(): object | null {
  return null;
}

/** Reports refusals and failures to the user itself. */
export async function startSpeechToText(
  _sessionId: string,
  _onTranscription: TranscriptionCallback,
): Promise<void> {}

/** Ends once the take is transcribed or has failed. */
export async function stopSpeechToText(): Promise<void> {}

/** Transcribes the kept audio of a failed take again, or else records anew. */
export async function retrySpeechToText(): Promise<void> {}

/** Whether the audio of a failed take of this conversation was kept. */
export function hasPendingDictationRetry(_sessionId: string): boolean {
  return false;
}

export function dismissSpeechToTextError(): void {}

/** False when no stop was running. */
export function cancelStoppingSpeechToText(): boolean {
  return false;
}

/** When the running stop began, in epoch milliseconds; 0 when none runs. */
export function getStoppingStartedAt(): number {
  return 0;
}

/** Whether there was dictation into this conversation and it has ended. */
export async function stopDictationForSend(_sessionId: string): Promise<boolean> {
  return false;
}
