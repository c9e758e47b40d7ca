/** Compacts the context of a conversation on the user's request, and reports the progress. */
import { useState } from 'react';
import { type CompactAnswer, sessionCompact } from '@/sync/ops/sessionLifecycle';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';

/** The conversations whose context is being compacted. This outlives the page, so that nobody starts a second run. */
const compacting = new Set<string>();

/** Returns the function that compacts the context, and the latest message about it. */
export function useManualCompact(sessionId: string | undefined): {
  message: string | null;
  compact: (() => void) | undefined;
} {
  const [latest, setLatest] = useState<{ sessionId: string; message: string } | null>(null);
  return {
    message: latest && latest.sessionId === sessionId ? latest.message : null,
    compact: sessionId
      ? () => {
          if (compacting.has(sessionId)) return;
          void runManualCompact(
            () => sessionCompact(sessionId),
            (message) => setLatest({ sessionId, message }),
            (busy) => (busy ? compacting.add(sessionId) : compacting.delete(sessionId)),
          );
        }
      : undefined,
  };
}

export type CompactResult = Pick<CompactAnswer, 'compacted' | 'before' | 'after' | 'reason'>;

export async function runManualCompact(
  compact: () => Promise<CompactResult>,
  setMessage: (message: string) => void,
  setBusy: (busy: boolean) => void,
): Promise<void> {
  setBusy(true);
  setMessage(t('i18nOther.compactProgress'));
  try {
    const { compacted, before = '?', after = '?', reason } = await compact();
    setMessage(
      compacted ? t('i18nOther.compactResult', { before, after }) : reason || t('i18nOther.compactNone'),
    );
  } catch (error) {
    setMessage(t('i18nOther.compactFailed', { error: failureWords(error) }));
  } finally {
    setBusy(false);
  }
}
