/** Compacts the context of a conversation on the user's request, and reports the progress. */
import { useState } from 'react';
import { useAction } from '@/hooks/useAction';
import { type CompactAnswer, sessionCompact } from '@/sync/ops/sessionLifecycle';
import { t } from '@/text';
import { isUnansweredChange } from '@/utils/rpcError';

/** Returns the function that compacts the context, and the latest message about it. */
export function useManualCompact(sessionId: string | undefined): {
  message: string | null;
  compact: (() => void) | undefined;
} {
  const { run, busy } = useAction({ name: 'compact', key: sessionId });
  const [latest, setLatest] = useState<{ sessionId: string; message: string | null } | null>(null);
  const outcome = latest?.sessionId === sessionId ? latest?.message : null;
  return {
    message: busy ? t('i18nOther.compactProgress') : (outcome ?? null),
    compact: sessionId
      ? () => {
          const show = (message: string | null) => setLatest({ sessionId, message });
          void run(() => sessionCompact(sessionId), {
            onDone: (answer) => show(outcomeText(answer)),
            onFailure: (error, words) =>
              show(
                isUnansweredChange(error)
                  ? t('common.labelled', { label: t('i18nFinal.compactContext'), value: words })
                  : t('i18nOther.compactFailed', { error: words }),
              ),
          });
        }
      : undefined,
  };
}

/** Null if only the transcript says that it is done. */
function outcomeText({ compacted, before, after, reason }: CompactAnswer): string | null {
  if (!compacted) return reason || t('i18nOther.compactNone');
  if (before === undefined && after === undefined) return null;
  return t('i18nOther.compactResult', { before: before ?? '?', after: after ?? '?' });
}
