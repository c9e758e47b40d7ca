/** Messages with content that was shared from other apps, and one without any. */
import { ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { MessageView } from '@/components/chat/message/MessageView';
import { ui } from '@/theme/sizeTokens';
import { shareBubbleMessages } from './fixtures/shareFixtures';

/**
 * Draws the shared-content fixtures with the ordinary message view, in the order of their array.
 * The session id is a constant handed to those views.
 */
const SESSION_ID = 'dev-share-bubble';

/**
 * The wrappers carry the test ids. `collapsable={false}` keeps them as native views on Android,
 * where a view that just does layout may be flattened away.
 */
export function ShareBubbleFixture() {
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.messages} testID="share-bubble-list">
      {shareBubbleMessages.map((message) => (
        <View key={message.id} collapsable={false} testID={`share-bubble-${message.id}`}>
          <MessageView message={message} metadata={null} sessionId={SESSION_ID} />
        </View>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.surface },
  messages: { gap: ui.space[2], paddingVertical: ui.space[4] },
}));
