import { useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { t } from '@/text';
import { useWobbaCall } from './useWobbaCall';

/** The call button of a plain header. Nothing shows it yet: conversations have the glass header, with a button of its own. */
export function WobbaCallButton({ sessionId }: { sessionId: string }) {
  const { tint } = useUnistyles().theme.colors.header;
  const wobba = useWobbaForMainThread(sessionId);
  const call = useWobbaCall(sessionId);
  if (!wobba || !call) return null;
  return (
    <IconButton
      icon="call-outline"
      color={tint}
      label={t('i18nWobba.callWith', { name: wobba.name })}
      hitSlop={15}
      onPress={call}
      testID="header-call"
    />
  );
}
