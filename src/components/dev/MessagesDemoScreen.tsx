/** Messages of every kind, as they appear in a conversation. */
import { FlatList, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { MessageView } from '@/components/chat/message/MessageView';
import { debugMessages } from './fixtures/debugMessages';
import { useDemoMessages } from './useDemoMessages';

/**
 * Hands the fixture messages to `useDemoMessages`, which returns the session id for them, and
 * draws the same array in a `FlatList`.
 */
export function MessagesDemoScreen() {
  const sessionId = useDemoMessages(debugMessages);
  return (
    <View style={styles.page} testID="messages-demo">
      <FlatList
        data={debugMessages}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <MessageView message={item} metadata={null} sessionId={sessionId} />}
        contentContainerStyle={styles.messages}
      />
    </View>
  );
}

/**
 * `flexGrow` lets the content fill the list when there are few messages, while longer content can
 * still grow past the page and scroll.
 */
const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.surface },
  messages: { flexGrow: 1, paddingVertical: 20 },
}));
