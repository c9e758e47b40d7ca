/** The text of a question that has no conversation yet, and the dictation into it. */
import { createStore, type StoreApi } from 'zustand/vanilla';
import { createDictationDraftWriter, type DictationDraftWriter } from '@/realtime/dictationDraft';
import {
  cancelStoppingSpeechToText,
  dismissSpeechToTextError,
  hasPendingDictationRetry,
  retrySpeechToText,
  startSpeechToText,
  stopSpeechToText,
} from '@/realtime/RealtimeSession';
import { stopCancelUnlocksInMs } from '@/realtime/stopCancelUnlock';
import { storage } from '@/sync/store/storage';

/** Takes the place of the conversation's id in dictation. */
export const QUICK_ASK_DICTATION_KEY = 'quick-ask';

/** The phase of dictation, on which the effect of `pressMicrophone` depends. */
export type QuickAskPhase = 'idle' | 'listening' | 'transcribing' | 'failed';

export function createQuickAskDictation() {
  /**
   * A store, because words may still arrive while a send waits for them: it must not use the text of the last render.
   */
  const text: StoreApi<string> = createStore(() => '');
  let isStarting = false;

  const isActive = () => isStarting || quickAskPhase() === 'listening' || quickAskPhase() === 'transcribing';

  async function start(): Promise<void> {
    if (isActive()) return;
    isStarting = true;
    let writer: DictationDraftWriter | null = null;
    try {
      // Each call brings all words of the take so far. What is typed meanwhile stays.
      await startSpeechToText(QUICK_ASK_DICTATION_KEY, (words) => {
        writer ??= writeBehind(text);
        writer.update(words);
      });
    } finally {
      isStarting = false;
    }
  }

  /** Resolves once the last words are in the text, or to false if they could not be transcribed. */
  async function stop(): Promise<boolean> {
    if (!isActive()) return true;
    await stopSpeechToText();
    return quickAskPhase() !== 'failed';
  }

  return {
    text,
    start,
    stop,

    pressMicrophone(): Promise<unknown> {
      switch (quickAskPhase()) {
        case 'transcribing':
          if (stopCancelUnlocksInMs() === 0) cancelStoppingSpeechToText();
          return Promise.resolve();
        case 'listening':
          return stop();
        case 'failed':
          return hasPendingDictationRetry(QUICK_ASK_DICTATION_KEY) ? retrySpeechToText() : start();
        case 'idle':
          return start();
      }
    },

    /** Drops the question, and with it what was recorded. */
    async abandon(): Promise<void> {
      if (quickAskPhase() === 'transcribing') cancelStoppingSpeechToText();
      dismissSpeechToTextError();
      await stop();
    },

    /** Call it when the screen closes. Dictation elsewhere goes on. */
    close(): void {
      if (hasPendingDictationRetry(QUICK_ASK_DICTATION_KEY)) dismissSpeechToTextError();
      void stop();
    },
  };
}

function writeBehind(text: StoreApi<string>): DictationDraftWriter {
  const typed = text.getState();
  if (typed && !typed.endsWith(' ')) text.setState(`${typed} `);
  const [getDraft, setDraft] = [text.getState, (next: string) => text.setState(next)];
  return createDictationDraftWriter({ draft: getDraft(), getDraft, setDraft });
}

export function quickAskPhase(
  { realtimeSessionId, realtimeStatus, realtimeMode } = storage.getState(),
): QuickAskPhase {
  if (realtimeSessionId !== QUICK_ASK_DICTATION_KEY) return 'idle';
  switch (realtimeStatus) {
    case 'disconnected':
      return 'idle';
    case 'error':
      return 'failed';
    case 'connected':
      return 'listening';
    case 'connecting':
      // The mode is still "speaking" while a take is transcribed, but not while one begins.
      return realtimeMode === 'speaking' ? 'transcribing' : 'listening';
  }
}
