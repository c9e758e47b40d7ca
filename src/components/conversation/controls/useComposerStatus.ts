import { useUnistyles } from 'react-native-unistyles';
import type { ComposerStatusLine } from '@/components/composer/agentInputTypes';
import { composerConnectionStatus } from '@/components/composer/composerConnectionStatus';
import { useSocketConnectionDetail } from '@/hooks/useSocketConnectionDetail';
import { isNearCompression } from '@/sync/session/contextUsage';
import { useSessionStatus } from '@/sync/session/useSessionStatus';
import { useSetting } from '@/sync/store/settingsHooks';
import type { Session } from '@/sync/store/types';

/** How the conversation is doing, for the line above its composer. */
export function useComposerStatus(session: Session): ComposerStatusLine {
  const { theme } = useUnistyles();
  const connection = useSocketConnectionDetail();
  // The status is a new object each time. Its parts are not, and so the line is drawn again only when it changes.
  const { statusText, statusColor, statusDotColor, isPulsing, compressionInfo } = useSessionStatus(session);
  const status = { statusText, statusColor, statusDotColor, isPulsing };
  const alwaysShowsContext = useSetting('alwaysShowContextSize');
  const showsContext = alwaysShowsContext || (compressionInfo !== null && isNearCompression(compressionInfo));
  return {
    ...composerConnectionStatus(status, connection, theme.colors.status),
    compressionInfo: (showsContext && compressionInfo) || undefined,
  };
}
