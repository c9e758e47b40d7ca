import { useEffect, useState } from 'react';
import { watchAppState } from '@/platform/appState';
import { recoverUnsentTexts } from '@/sync/outbox/recoverUnsentTexts';
import { storage, useStorage } from '@/sync/store/storage';
import { createDraftKeeper } from './draftKeeper';

/**
 * The text of a composer, which outlives it as its session's draft. Messages that were not delivered before the app was
 * closed come back into it. The caller serves one session all its life.
 */
export function useDraft(sessionId: string, canSend: boolean) {
  const stored = useStorage((state) => state.sessions.get(sessionId)?.draft ?? '');
  const [text, show] = useState(stored);
  const [keeper] = useState(() =>
    createDraftKeeper(stored, {
      save: (draft) => storage.getState().updateSessionDraft(sessionId, draft),
      show,
    }),
  );

  useEffect(() => keeper.adopt(stored), [keeper, stored]);

  useEffect(() => {
    // A page that is closed or reloaded is hidden first.
    const stop = watchAppState(keeper.flush);
    return () => {
      stop();
      keeper.flush();
    };
  }, [keeper]);

  useEffect(() => {
    if (!canSend) return;
    const left = new AbortController();
    // They stay on the device for the next time.
    recoverUnsentTexts(sessionId, keeper.prepend, left.signal).catch(() => {});
    return () => left.abort();
  }, [sessionId, keeper, canSend]);

  return { text, setText: keeper.type, currentText: keeper.text };
}
