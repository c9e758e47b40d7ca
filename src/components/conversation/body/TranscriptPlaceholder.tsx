import type { ReactNode } from 'react';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { t } from '@/text';
import type { TranscriptPlaceholderKind } from './transcriptPlaceholderKind';

export function TranscriptPlaceholder({
  kind,
  relayError,
  onRetry,
  empty,
}: {
  kind: TranscriptPlaceholderKind;
  relayError: string | null;
  onRetry: () => unknown;
  empty: ReactNode;
}) {
  switch (kind) {
    case 'empty':
      return empty;
    case 'error':
      return <LoadErrorState error={relayError} onRetry={onRetry} />;
    case 'offline':
      return (
        <CenteredNotice
          icon="cloud-offline-outline"
          title={t('loadError.offlineEmptyTitle')}
          hint={t('loadError.offlineEmptyHint')}
        />
      );
    case 'loading':
      return <CenteredNotice hint={t('loadError.loadingConversation')} />;
  }
}
