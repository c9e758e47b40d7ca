/*
 * Shows a waiting screen, a notice with a retry button or a final notice in place of a
 * conversation, depending on how far the search for it has come. The screen's title follows the
 * same view.
 */
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ScreenWaiting } from '@/components/ui/ScreenWaiting';
import type { MissingSessionView } from '@/sync/sessionExistence';
import { t } from '@/text';

/** Replaces a conversation that isn't loaded. */
export function MissingSessionState({ view, onRetry }: { view: MissingSessionView; onRetry: () => void }) {
  switch (view) {
    case 'resolving':
      return <ScreenWaiting hint={t('i18nSession.connecting')} />;
    case 'unreachable':
      return (
        <CenteredNotice
          icon="cloud-offline-outline"
          title={t('i18nSession.unreachable')}
          hint={t('i18nSession.reconnectHint')}
        >
          <Button label={t('common.retry')} onPress={onRetry} />
        </CenteredNotice>
      );
    // There is no retry button here, unlike for an unreachable session.
    case 'deleted':
      return (
        <CenteredNotice
          icon="trash-outline"
          title={t('errors.sessionDeleted')}
          hint={t('errors.sessionDeletedDescription')}
        />
      );
  }
}

/**
 * The title is empty in the other views, as the session may still be found.
 */
export function missingSessionTitle(view: MissingSessionView): string {
  return view === 'deleted' ? t('errors.sessionDeleted') : '';
}
