import { useEffect, useState } from 'react';
import { watchAppState } from '@/platform/appState';
import { storage, useStorage } from '@/sync/store/storage';
import { createDraftKeeper } from './draftKeeper';

/** The text of a composer, which outlives it as its session's draft. The caller serves one session all its life. */
export function useDraft(sessionId: string) {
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

  return { text, setText: keeper.type, currentText: keeper.text };
}
