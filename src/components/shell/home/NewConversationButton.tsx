/*
 * Draws a plus button that starts a conversation with a persona, and takes no presses while `busy`
 * is set.
 */
import { useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { t } from '@/text';
import { useNewConversation } from './useNewConversation';

/** @param wobba the persona beside whose threads the button stands */
export function NewConversationButton({ wobba }: { wobba: WobbaRecord }) {
  const { tint } = useUnistyles().theme.colors.header;
  const { busy, launch } = useNewConversation(wobba);
  // Without a `launch` there is nothing to press, so no button appears. This return must stay
  // below the hooks, which have to run on every drawing.
  if (!launch) return null;
  return (
    <IconButton
      icon="add"
      size={18}
      color={tint}
      label={t('session.untitledChat')}
      disabled={busy}
      hitSlop={15}
      onPress={launch}
      testID="new-conversation"
    />
  );
}
