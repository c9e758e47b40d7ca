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

/** Stands where dictation has a conversation's id. */
export const QUICK_ASK_DICTATION_KEY = 'quick-ask';

/** From silence to words: what `pressMicrophone` does next depends on it. */
export type QuickAskPhase = 'idle' | 'listening' | 'transcribing' | 'failed';

export function createQuickAskDictation() {
  /** Words still arrive while a send waits for them, so that it must not go by what was drawn last. */
  const text: StoreApi<string> = createStore(() => '');
  let isStarting = false;

  const isActive = () => isStarting || quickAskPhase() === 'listening' || quickAskPhase() === 'transcribing';

  async function start(): Promise<void> {
    if (isActive()) return;
    isStarting = true;
    let writer: DictationDraftWriter | null = null;
    try {
      // Each time come all the words of the take so far. What is typed meanwhile stays.
      await startSpeechToText(QUICK_ASK_DICTATION_KEY, (words) => {
        writer ??= writeBehind(text);
        writer.update(words);
      });
    } finally {
      isStarting = false;
    }
  }

  /** Ends once the last words are in the text, or can't be had: then it gives false. */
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

    /** The question is given up, and with it what was recorded. */
    async abandon(): Promise<void> {
      if (quickAskPhase() === 'transcribing') cancelStoppingSpeechToText();
      dismissSpeechToTextError();
      await stop();
    },

    /** The screen closes. What is dictated elsewhere goes on. */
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
      // It begins silently, and still has the voice's mode while the take is transcribed.
      return realtimeMode === 'speaking' ? 'transcribing' : 'listening';
  }
}
