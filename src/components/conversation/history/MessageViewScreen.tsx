/** One message, or one call of a tool, on a screen of its own. */
import { router, Stack, useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useToolDetails } from '@/components/chat/list/useToolDetails';
import { ToolFullView } from '@/components/tools/ToolFullView';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { Text } from '@/components/ui/Text';
import { sessionHref } from '@/sync/personas/wobbaRoutes';
import { useSession } from '@/sync/store/sessionHooks';
import { useMessage, useSessionMessages } from '@/sync/store/transcriptHooks';
import type { Session } from '@/sync/store/types';
import { sync } from '@/sync/sync';
import { mergeToolGroupDetails } from '@/sync/transcript/items/toolDetails';
import { persistedUnitsOf } from '@/sync/transcript/items/toolGroup';
import type { DisplayMessage, ToolCallMessage } from '@/sync/transcript/reducer/reducerTypes';
import { ui } from '@/theme/sizeTokens';
import { isLoadFailure } from '../body/transcriptPlaceholderKind';
import { ToolHeader, ToolStatusIndicator } from './ToolHeader';

export function MessageViewScreen() {
  const { id, messageId } = useLocalSearchParams<{ id: string; messageId: string }>();
  const session = useSession(id);
  const { isLoaded, relayError } = useSessionMessages(id);
  const message = useMessage(id, messageId);
  const isReady = !!session && isLoaded;
  const hasFailed = isLoadFailure(relayError) && !message;
  const isGone = isReady && !message && !hasFailed;

  useEffect(() => sync.onSessionVisible(id), [id]);
  useEffect(() => {
    if (!isGone) return;
    if (router.canGoBack()) router.back();
    else router.replace(sessionHref(id));
  }, [isGone, id]);

  return (
    <View style={styles.page} testID="message-view">
      {isReady && message ? (
        <Message message={message} session={session} />
      ) : hasFailed ? (
        <LoadErrorState error={relayError} onRetry={() => sync.loadLatestMessages(id)} />
      ) : (
        <CenteredNotice />
      )}
    </View>
  );
}

function Message({ message, session }: { message: DisplayMessage; session: Session }) {
  switch (message.kind) {
    case 'tool-call':
      return <Call message={message} session={session} />;
    case 'user-text':
    case 'agent-text':
      return (
        <ScreenScroll>
          <ContentColumn style={styles.column}>
            <Text selectable style={styles.text}>
              {message.text}
            </Text>
          </ContentColumn>
        </ScreenScroll>
      );
    case 'agent-event':
      return null;
  }
}

function Call({ message, session }: { message: ToolCallMessage; session: Session }) {
  const isRunning = message.tool.state === 'running';
  const { details, isLoading } = useToolDetails(session.id, isRunning ? null : persistedUnitsOf([message]));
  const whole = mergeToolGroupDetails([message], details).find(({ id }) => id === message.id) ?? message;
  const { tool, children } = whole.kind === 'tool-call' ? whole : message;
  return (
    <>
      <Stack.Screen
        options={{
          headerTitle: () => <ToolHeader tool={tool} />,
          headerRight: () => <ToolStatusIndicator tool={tool} />,
          headerShadowVisible: false,
        }}
      />
      {isLoading && details.length === 0 ? (
        <CenteredNotice />
      ) : (
        <ToolFullView tool={tool} messages={children} sessionId={session.id} metadata={session.metadata} />
      )}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.surface },
  column: { paddingVertical: ui.space[4] },
  text: { ...ui.type.body, color: theme.colors.text },
}));
