import { useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { t } from '@/text';
import { useNewConversation } from './useNewConversation';

export function NewConversationButton({ size, onNavigate }: { size: number; onNavigate?: () => void }) {
  const { tint } = useUnistyles().theme.colors.header;
  const { busy, launch } = useNewConversation(onNavigate);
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
