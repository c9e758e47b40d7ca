/** Compacts the context of a conversation because the user asks for it, and tells how that goes. */
import type { CompactAnswer } from '@/sync/ops/sessionLifecycle';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';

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
    setMessage(t('i18nOther.compactFailed', { error: failureText(error) }));
  } finally {
    setBusy(false);
  }
}
