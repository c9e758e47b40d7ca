/**
 * Interfaces written by agents, outside of any conversation. What they would send is listed below them.
 * `?md=` shows another text, encoded as Base64, once the developer mode is on.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { MarkdownView } from '@/components/markdown/MarkdownView';
import { isClosedToLinks } from '@/components/navigation/appLinks';
import { useListEndInset } from '@/components/navigation/tabBarInset';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { fixtureParam } from './demo/chatListE2EFixture';
import { chooseInlineUiSamples } from './fixtures/inlineUiSamples';

export function InlineUiDemo() {
  const { md } = useLocalSearchParams<{ md?: string }>();
  // Any website can link here, and the text would seem to be the app's own.
  const given = isClosedToLinks('/dev') ? null : md || fixtureParam('md');
  const [sent, setSent] = useState<readonly string[]>([]);
  const paddingBottom = useListEndInset() + ui.space[8];
  return (
    <ScrollView
      style={styles.page}
      contentContainerStyle={[styles.content, { paddingBottom }]}
      keyboardShouldPersistTaps="handled"
    >
      <ContentColumn style={styles.column}>
        {chooseInlineUiSamples(given).map(({ id, markdown }) => (
          <View key={id} style={styles.sample} testID={`inline-ui-sample-${id}`}>
            <MarkdownView
              markdown={markdown}
              messageId={`demo-${id}`}
              sessionId="demo"
              onOptionPress={({ title }) => setSent((texts) => [...texts, title])}
            />
          </View>
        ))}
        <View style={styles.sent} testID="inline-ui-sent">
          <Text style={styles.caption}>已发送的消息（模拟回到 Agent）</Text>
          {sent.map((text, index) => (
            <Text key={index} selectable style={styles.sentText}>{`→ ${text}`}</Text>
          ))}
        </View>
      </ContentColumn>
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.surface },
  content: { paddingVertical: ui.space[4] },
  column: { gap: ui.space[8] },
  sample: { width: '100%' },
  sent: {
    gap: ui.space[2],
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.surfaceHigh,
  },
  caption: { ...ui.type.caption, color: theme.colors.textSecondary },
  sentText: { ...ui.type.secondary, color: theme.colors.text },
}));
