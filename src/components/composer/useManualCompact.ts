/** Compacts the context of a conversation because the user asks for it, and tells how that goes. */
import { useState } from 'react';
import { type CompactAnswer, sessionCompact } from '@/sync/ops/sessionLifecycle';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';

/** Conversations whose context is being compacted. They outlive the page, so that nobody starts a second time. */
const compacting = new Set<string>();

/** What compacts the conversation's context, and the latest word on how that went. */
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
