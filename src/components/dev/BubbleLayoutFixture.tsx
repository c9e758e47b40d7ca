/** Replies of every shape in the bubbles of a persona's conversation, for visual checks and measurements. */
import { useState } from 'react';
import { type GestureResponderEvent, ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { WobbaFileChips } from '@/components/chat/message/WobbaFileChips';
import { MarkdownView } from '@/components/markdown/MarkdownView';
import { useListEndInset } from '@/components/navigation/tabBarInset';
import { wobbaBubbleFillsColumn } from '@/components/ui/bubble/bubbleWidth';
import { MessageMenuSurface } from '@/components/ui/bubble/MessageMenuSurface';
import { WobbaAgentBubble, WobbaColumnWidthProvider } from '@/components/ui/bubble/WobbaBubble';
import { ContextMenu } from '@/components/ui/menu/contextMenu';
import { Text } from '@/components/ui/Text';
import { wobbaPlainText } from '@/sync/personas/texts/replyText';
import { ui } from '@/theme/sizeTokens';
import { type BubbleLayoutCase, bubbleLayoutCases } from './fixtures/bubbleCases';

const SESSION_ID = 'dev-bubble-layout';
const menuEntries = () => [{ key: 'copy', label: 'Copy', onSelect: () => {} }];
const menu = {
  menuEntries,
  onLongPress: ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) =>
    ContextMenu.open({ point: { x: pageX, y: pageY }, entries: menuEntries() }),
};

export function BubbleLayoutFixture() {
  const [width, setWidth] = useState<number | null>(null);
  const paddingBottom = useListEndInset() + ui.space[4];
  return (
    <WobbaColumnWidthProvider width={width}>
      <ScrollView
        style={styles.page}
        contentContainerStyle={[styles.list, { paddingBottom }]}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        testID="bubble-layout-list"
      >
        {bubbleLayoutCases.map((shape) => (
          <Reply key={shape.id} shape={shape} />
        ))}
      </ScrollView>
    </WobbaColumnWidthProvider>
  );
}

function Reply({ shape }: { shape: BubbleLayoutCase }) {
  const { id, markdown, files, images = 0, isWorkbench, isPlainText } = shape;
  const text = isPlainText ? wobbaPlainText(markdown) : markdown;
  const testID = `bubble-layout-${id}`;
  const body = (
    <>
      {/* Otherwise Android would remove this view and its test id, since it draws nothing itself. */}
      <View collapsable={false} testID={`${testID}-text`}>
        <MarkdownView markdown={text} sessionId={SESSION_ID} bubbleOwnsLongPress />
      </View>
      {files && <WobbaFileChips sessionId={SESSION_ID} text={markdown} outputPaths={files} />}
      {images > 0 && (
        <View collapsable={false} style={styles.images} testID={`${testID}-images`}>
          {Array.from({ length: images }, (_, index) => (
            <View key={index} style={styles.image} />
          ))}
        </View>
      )}
    </>
  );
  return (
    <View style={styles.row}>
      <Text style={styles.caption}>{id}</Text>
      {isWorkbench ? (
        <MessageMenuSurface {...menu} style={styles.workbench} testID={testID}>
          {body}
        </MessageMenuSurface>
      ) : (
        <WobbaAgentBubble {...menu} fill={wobbaBubbleFillsColumn(text)} testID={testID}>
          {body}
        </WobbaAgentBubble>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.surface },
  list: { gap: ui.space[4], padding: ui.space[4] },
  row: { alignItems: 'flex-start', gap: ui.space[1] },
  caption: { ...ui.type.caption, color: theme.colors.textSecondary },
  workbench: { maxWidth: '100%' },
  images: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: ui.space[2] },
  image: { width: 96, height: 64, borderRadius: 6, backgroundColor: theme.colors.divider },
}));
