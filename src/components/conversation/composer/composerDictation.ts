/** Dictation into the composer's text. */

import type { ComposerHolder } from '@/components/drafts/composerHolder';
import { Modal } from '@/modal';
import { applyDictationRewrite } from '@/realtime/applyDictationRewrite';
import { createDictationDraftWriter } from '@/realtime/dictationDraft';
import {
  cancelStoppingSpeechToText,
  hasPendingDictationRetry,
  retrySpeechToText,
  startSpeechToText,
  stopSpeechToText,
} from '@/realtime/RealtimeSession';
import { stopCancelUnlocksInMs } from '@/realtime/stopCancelUnlock';
import { rewriteDictation } from '@/sync/api/apiVoice';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { tracking } from '@/track/tracking';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { micPressAction } from './dictationMic';

type Composer = Pick<ComposerHolder, 'sessionId' | 'content' | 'write'>;

/**
 * Handles a press of the composer's microphone. Resolves when the action is done: after a stop, the text is complete.
 */
export async function pressMic(composer: Composer, cursor: number | null): Promise<void> {
  const { sessionId } = composer;
  const { realtimeStatus, realtimeMode, realtimeSessionId } = storage.getState();
  const action = micPressAction(sessionId, {
    status: realtimeStatus,
    mode: realtimeMode,
    boundTo: realtimeSessionId,
    hasPendingRetry: hasPendingDictationRetry(sessionId),
    canCancelStop: stopCancelUnlocksInMs() === 0,
  });
  switch (action) {
    case 'start':
      return startDictation(composer, cursor);
    case 'stop':
      await stopSpeechToText();
      tracking?.capture('voice_session_stopped');
      return;
    case 'retry':
      await retrySpeechToText();
      tracking?.capture('voice_session_retried', { sessionId });
      return;
    case 'cancelStop':
      cancelStoppingSpeechToText();
      return;
    case 'refuse':
      Modal.alert(t('common.error'), t('i18nWobba.otherDictation'));
  }
}

async function startDictation({ sessionId, content, write }: Composer, cursor: number | null) {
  const draft = { getDraft: () => content().text, setDraft: write };
  const writer = createDictationDraftWriter({ draft: draft.getDraft(), cursor, ...draft });

  const onTranscription = (text: string, isFinal: boolean) => {
    writer.update(text);
    const original = writer.dictated();
    if (!isFinal || !original || !storage.getState().localSettings.dictationRewrite) return;
    void applyDictationRewrite(
      { original, base: '', join: (_base, words) => writer.compose(words) },
      { rewrite: rewriteDictation, log: frontendLog, ...draft },
    );
  };

  try {
    await startSpeechToText(sessionId, onTranscription);
    tracking?.capture('voice_session_started', { sessionId });
  } catch (error) {
    Modal.alert(t('common.error'), t('errors.voiceSessionFailed'));
    tracking?.capture('voice_session_error', { error: errorText(error) || 'Unknown error' });
  }
}
