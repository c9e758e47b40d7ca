import { useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { t } from '@/text';
import { useNewConversation } from './useNewConversation';

export function NewConversationButton({
  wobba,
  size,
  onNavigate,
}: {
  /** The persona beside whose threads the button stands. */
  wobba: WobbaRecord | null;
  size: number;
  onNavigate?: () => void;
}) {
  const { tint } = useUnistyles().theme.colors.header;
  const { busy, launch } = useNewConversation(wobba, onNavigate);
  if (!launch) return null;
  return (
    <IconButton
      icon="add"
      size={size}
      color={tint}
      label={t('session.untitledChat')}
      disabled={busy}
      hitSlop={15}
      onPress={launch}
      testID="new-conversation"
    />
  );
}
