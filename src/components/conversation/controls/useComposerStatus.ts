import { useUnistyles } from 'react-native-unistyles';
import type { ComposerStatusLine } from '@/components/composer/agentInputTypes';
import { composerConnectionStatus } from '@/components/composer/composerConnectionStatus';
import { useSocketConnectionDetail } from '@/hooks/useSocketConnectionDetail';
import { useSessionStatus } from '@/sync/session/useSessionStatus';
import type { Session } from '@/sync/store/types';

/** How the conversation is doing, for the line above its composer. */
export function useComposerStatus(session: Session): ComposerStatusLine {
  const { theme } = useUnistyles();
  const status = useSessionStatus(session);
  return {
    ...composerConnectionStatus(status, useSocketConnectionDetail(), theme.colors.status),
    compressionInfo: status.compressionInfo ?? undefined,
  };
}
