/** Replaces an empty transcript. It scrolls if the soft keyboard leaves it too little room. */
import { ScrollView } from 'react-native';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ScreenWaiting } from '@/components/ui/ScreenWaiting';
import type { TranscriptPlaceholderKind } from '@/sync/transcript/loadRules/transcriptPlaceholderKind';
import { t } from '@/text';

type TranscriptPlaceholderProps = {
  kind: TranscriptPlaceholderKind;
  relayError: string | null;
  onRetry: () => unknown;
};

export function TranscriptPlaceholder(props: TranscriptPlaceholderProps) {
  return (
    <ScrollView bounces={false} keyboardShouldPersistTaps="handled" contentContainerStyle={FILLING}>
      <Notice {...props} />
    </ScrollView>
  );
}

function Notice({ kind, relayError, onRetry }: TranscriptPlaceholderProps) {
  switch (kind) {
    // The page shows `StarterTitle` instead.
    case 'empty':
      return null;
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
      return <ScreenWaiting hint={t('loadError.loadingConversation')} />;
  }
}

const FILLING = { flexGrow: 1 };
