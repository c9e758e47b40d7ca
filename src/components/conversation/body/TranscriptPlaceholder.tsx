/** Fills the place of the transcript. It scrolls where the soft keyboard leaves it too little room. */
import type { ReactNode } from 'react';
import { ScrollView } from 'react-native';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { t } from '@/text';
import type { TranscriptPlaceholderKind } from './transcriptPlaceholderKind';

type TranscriptPlaceholderProps = {
  kind: TranscriptPlaceholderKind;
  relayError: string | null;
  onRetry: () => unknown;
  empty: ReactNode;
};

export function TranscriptPlaceholder(props: TranscriptPlaceholderProps) {
  return (
    <ScrollView bounces={false} keyboardShouldPersistTaps="handled" contentContainerStyle={FILLING}>
      <Notice {...props} />
    </ScrollView>
  );
}

function Notice({ kind, relayError, onRetry, empty }: TranscriptPlaceholderProps) {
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

const FILLING = { flexGrow: 1 };
