/** Shows a single message or tool call on a screen of its own. */
import { router, Stack, useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useToolDetails } from '@/components/chat/list/useToolDetails';
import { ToolFullView } from '@/components/tools/ToolFullView';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { Text } from '@/components/ui/Text';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { useSession } from '@/sync/store/sessionHooks';
import { useStorage } from '@/sync/store/storage';
import { useMessage } from '@/sync/store/transcriptHooks';
import type { Session } from '@/sync/store/types';
import { sync } from '@/sync/sync';
import { mergeToolGroupDetails } from '@/sync/transcript/items/toolDetails';
import { persistedUnitsOf } from '@/sync/transcript/items/toolGroup';
import { requestMessageJump } from '@/sync/transcript/jumps/messageJump';
import { recordIdOfRow } from '@/sync/transcript/reducer/reducerRows';
import type { DisplayMessage, ToolCallMessage } from '@/sync/transcript/reducer/reducerTypes';
import { ui } from '@/theme/sizeTokens';
import { useConversationBeneath } from '../routes/useConversationBeneath';
import { openAtMessage } from './openAtMessage';
import { ToolHeader, ToolStatusIndicator } from './ToolHeader';

export function MessageViewScreen() {
  const { id, messageId } = useLocalSearchParams<{ id: string; messageId: string }>();
  const session = useSession(id);
  const message = useMessageWhileRead(id, messageId);
  // If the user comes from the conversation, the message is loaded, and the conversation below is already in the right
  // place.
  const [isFromConversation] = useState(!!message);
  const isMissing = !!session && !message;
  const search = useKeyedLoad(isMissing && !isFromConversation ? [id, messageId] : null, loadMessage);
  const isLoaded = useStorage(({ sessionMessages }) => sessionMessages.get(id)?.isLoaded === true);

  const isGone = isMissing && (isFromConversation ? isLoaded : search.data === true);
  useEffect(() => {
    if (!isGone) return;
    if (isFromConversation) router.back();
    else openAtMessage(id, recordIdOfRow(messageId));
  }, [isGone, isFromConversation, id, messageId]);

  return (
    <View style={styles.page} testID="message-view">
      {!isFromConversation && <ConversationBeneath sessionId={id} />}
      {session && message ? (
        <Message message={message} session={session} />
      ) : search.error ? (
        <LoadErrorState error={search.error} onRetry={search.reload} />
      ) : (
        <CenteredNotice />
      )}
    </View>
  );
}

/** New messages may push this one out of the loaded window. It then stays as it was. */
function useMessageWhileRead(sessionId: string, messageId: string): DisplayMessage | null {
  const message = useMessage(sessionId, messageId);
  const [seen, setSeen] = useState(message);
  if (message && message !== seen) setSeen(message);
  const isPushedOut = useStorage(({ sessionMessages }) => {
    const oldest = sessionMessages.get(sessionId)?.messages[0];
    return !!seen && !!oldest && oldest.createdAt > seen.createdAt;
  });
  return message ?? (isPushedOut && seen?.id === messageId ? seen : null);
}

function ConversationBeneath({ sessionId }: { sessionId: string }) {
  useConversationBeneath(sessionId);
  return null;
}

/** Loads the messages around this one. The conversation below then opens at the same place. */
async function loadMessage([sessionId, messageId]: readonly [string, string]): Promise<true> {
  const recordId = recordIdOfRow(messageId);
  requestMessageJump(sessionId, recordId);
  if (await sync.loadMessagesAround(sessionId, recordId)) return true;
  throw new Error(`Another load of ${sessionId} took the place of the one around a message`);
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
  // Loaded while the call runs too: once it has ended, its input stays until the result has come.
  const { details, isLoading } = useToolDetails(session.id, persistedUnitsOf([message]));
  const whole = mergeToolGroupDetails([message], details).find(({ id }) => id === message.id) ?? message;
  const { tool, children } = whole.kind === 'tool-call' ? whole : message;
  return (
    <>
      <Stack.Screen
        options={{
          headerTitle: () => <ToolHeader tool={tool} metadata={session.metadata} />,
          headerRight: () => <ToolStatusIndicator tool={tool} />,
          headerShadowVisible: false,
        }}
      />
      {isLoading && details.length === 0 && !isRunning ? (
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
