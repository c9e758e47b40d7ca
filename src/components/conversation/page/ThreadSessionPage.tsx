/** The screen of one conversation. Today every conversation has the plain header, and there are no details to open. */
import { memo, type ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ChatBackdrop } from '@/components/chat/ChatBackdrop';
import { ChatHeaderView } from '@/components/chat/ChatHeaderView';
import { useIsCompactDisplay } from '@/components/chat/compact/displayMode';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { getSessionName } from '@/sync/session/sessionPresentation';
import { useSession } from '@/sync/store/sessionHooks';
import { formatPathRelativeToHome } from '@/utils/paths';
import { ThreadSessionLoaded } from '../body/ThreadSessionLoaded';
import { goBackOrHome } from '../header/goBackOrHome';
import { MissingSessionState, missingSessionTitle } from '../missing/MissingSessionState';
import { useMissingSessionResolver } from '../missing/useMissingSessionResolver';

export type ThreadSessionPageProps = {
  id: string;
  onBack?: () => void;
  /** In place of the back button. */
  headerLeading?: ReactNode;
  /** For when the persona's record is not known. */
  wobbaName?: string;
  /** Why nothing can be sent. */
  readOnlyReason?: string;
  /** Stands below the header. */
  statusStrip?: ReactNode;
};

export const ThreadSessionPage = memo(function ThreadSessionPage({
  id,
  onBack = goBackOrHome,
  headerLeading,
  wobbaName,
  readOnlyReason,
  statusStrip,
}: ThreadSessionPageProps) {
  const session = useSession(id);
  const { view, retry } = useMissingSessionResolver(id, session);
  const personaName = useWobbaForMainThread(id)?.name ?? wobbaName;
  const isCompact = useIsCompactDisplay(id, wobbaName);
  const { path, homeDir } = session?.metadata ?? {};
  return (
    <View style={styles.page} testID={`conversation-${id}`}>
      <ChatBackdrop />
      <ChatHeaderView
        title={personaName ?? (session ? getSessionName(session) : missingSessionTitle(view))}
        subtitle={path && !isCompact ? formatPathRelativeToHome(path, homeDir) : undefined}
        leadingContent={headerLeading}
        onBackPress={onBack}
      />
      {statusStrip}
      {session ? (
        <ThreadSessionLoaded
          key={id}
          session={session}
          wobbaName={personaName}
          readOnlyReason={readOnlyReason}
        />
      ) : (
        <MissingSessionState view={view} onRetry={retry} />
      )}
    </View>
  );
});

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, overflow: 'hidden', backgroundColor: theme.colors.chat.backdrop },
}));
