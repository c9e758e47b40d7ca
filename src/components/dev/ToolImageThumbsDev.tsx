/**
 * A conversation with screenshots on a machine, as attachments and as files. The machine's answers are made
 * up. `?mode=wobba` shows it as a persona's conversation.
 */
import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ChatList } from '@/components/chat/list/ChatList';
import { useSession } from '@/sync/store/sessionHooks';
import { installImageStubs } from './fixtures/installImageStubs';
import { seedFixtureConversation } from './fixtures/seededConversation';
import { imageThumbsMessages } from './fixtures/toolImageConversations';

const SESSION_ID = 'dev-tool-image-thumbs';

export function ToolImageThumbsDev() {
  const params = useLocalSearchParams<{ mode?: string }>();
  const mode = params.mode === 'wobba' ? 'wobba' : 'workbench';
  const session = useSession(SESSION_ID);

  useEffect(() => {
    const takeStubsOut = installImageStubs(SESSION_ID);
    const unseed = seedFixtureConversation(
      {
        id: SESSION_ID,
        metadata: {
          flavor: 'norvo',
          path: '/tmp/dev',
          homeDir: '/tmp',
          name: '截图缩略图',
          displayMode: mode === 'wobba' ? 'compact' : 'full',
        },
      },
      imageThumbsMessages(Date.now()),
    );
    return () => {
      unseed();
      takeStubsOut();
    };
  }, [mode]);

  return (
    <View style={styles.page} testID={`tool-image-thumbs-dev-${mode}`}>
      {session && <ChatList session={session} />}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.chat.backdrop },
}));
