/**
 * A stand-in for the markdown renderer: it sets the text as `plainBlocks` reads it and lets it be selected. It draws
 * no links, file cards, diagrams or interfaces, and so has no use yet for what callers tell it about those.
 */

import { memo, type Ref } from 'react';
import { type LayoutChangeEvent, ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { InPlaceSelectableText } from '@/components/chat/selection/InPlaceSelectableText';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { markdownPlainText } from './markdownPlainText';
import { type PlainBlock, type PlainSpan, plainBlocks } from './plainBlocks';

type TextRange = { start: number; end: number };

export type MarkdownViewProps = {
  markdown: string;
  sessionId?: string;
  messageId?: string;
  onOptionPress?: (option: { title: string }) => void;
  /** With all the paths of the text, when it names several. */
  onLocalFilePress?: (path: string, paths?: readonly string[]) => void;
  canUseLocalFilesystem?: boolean;
  resolveLocalFilePath?: (path: string) => string;
  /** The platform must not start a selection of its own. */
  bubbleOwnsLongPress?: boolean;
  /** Shows the whole as one plain text with selection handles. */
  inPlaceSelection?: boolean;
  initialSelection?: TextRange;
  /** A new one starts the selection anew. */
  selectionKey?: number;
  onSelectedTextChange?: (text: string, range: TextRange, dragging: boolean) => void;
  onSelectionLayout?: () => void;
  /** Is filled with the place of each block in the container, by its index. */
  blockLayouts?: Map<number, { y: number; height: number }>;
  containerRef?: Ref<View>;
};

export const MarkdownView = memo(function MarkdownView(props: MarkdownViewProps) {
  return props.inPlaceSelection ? <SelectedText {...props} /> : <Blocks {...props} />;
});

function SelectedText({
  markdown,
  initialSelection,
  selectionKey,
  onSelectedTextChange,
  onSelectionLayout,
  containerRef,
}: MarkdownViewProps) {
  const text = markdownPlainText(markdown);
  const report = (range: TextRange, dragging: boolean) =>
    onSelectedTextChange?.(text.substring(range.start, range.end), range, dragging);
  return (
    <View ref={containerRef} onLayout={onSelectionLayout}>
      <InPlaceSelectableText
        key={selectionKey}
        text={text}
        initialSelection={initialSelection}
        onSelectionChange={report}
        style={styles.text}
      />
    </View>
  );
}

function Blocks({
  markdown,
  onOptionPress,
  bubbleOwnsLongPress,
  blockLayouts,
  containerRef,
}: MarkdownViewProps) {
  const blocks = plainBlocks(markdown);
  const notePlaceOf = (index: number) =>
    blockLayouts &&
    (({ nativeEvent: { layout } }: LayoutChangeEvent) =>
      blockLayouts.set(index, { y: layout.y, height: layout.height }));
  return (
    <View ref={containerRef} style={styles.blocks} collapsable={false}>
      {blocks.map((block, index) => (
        <View key={index} onLayout={notePlaceOf(index)}>
          <Block block={block} selectable={!bubbleOwnsLongPress} onOptionPress={onOptionPress} />
        </View>
      ))}
    </View>
  );
}

type BlockProps = Pick<MarkdownViewProps, 'onOptionPress'> & { block: PlainBlock; selectable: boolean };

function Block({ block, selectable, onOptionPress }: BlockProps) {
  switch (block.type) {
    case 'text':
    case 'header':
      return (
        <Text selectable={selectable} style={[styles.text, block.type === 'header' && styles.strong]}>
          {block.spans.map((span, index) => drawSpan(span, index, selectable))}
        </Text>
      );
    case 'list':
      return block.items.map(({ marker, nested, spans }, place) => (
        <View key={place} style={[styles.item, nested && styles.nested]}>
          <Text selectable={selectable} style={[styles.text, styles.marker]}>
            {marker}
          </Text>
          <Text selectable={selectable} style={[styles.text, styles.itemText]}>
            {spans.map((span, index) => drawSpan(span, index, selectable))}
          </Text>
        </View>
      ));
    case 'code-block':
      return (
        <ScrollView horizontal style={styles.codeBox} contentContainerStyle={styles.codeContent}>
          <Text selectable={selectable} style={styles.code}>
            {block.content}
          </Text>
        </ScrollView>
      );
    case 'options':
      return (
        <View style={styles.options}>
          {[...new Set(block.items)].map((title) => (
            <PlainPressable
              key={title}
              onPress={onOptionPress && (() => onOptionPress({ title }))}
              feedback="fill"
              style={styles.option}
            >
              <Text style={styles.optionLabel}>{title}</Text>
            </PlainPressable>
          ))}
        </View>
      );
  }
}

function drawSpan({ text, style }: PlainSpan, index: number, selectable: boolean) {
  if (!style) return text;
  return (
    <Text key={index} selectable={selectable} style={style === 'code' ? styles.inlineCode : styles.strong}>
      {text}
    </Text>
  );
}

const styles = StyleSheet.create((theme) => ({
  blocks: { gap: ui.space[3] },
  text: { ...ui.type.chat, ...Typography.default(), color: theme.colors.text },
  strong: { ...semiBoldText(), color: theme.colors.text },
  item: { flexDirection: 'row', gap: ui.space[2] },
  nested: { marginLeft: ui.space[5] },
  marker: { flexShrink: 0, color: theme.colors.textSecondary },
  itemText: { flexShrink: 1 },
  inlineCode: {
    ...Typography.mono(),
    fontSize: ui.type.code.fontSize + 1,
    backgroundColor: theme.colors.accent.subtle,
    _web: { borderRadius: ui.space[1], paddingLeft: ui.space[1], paddingRight: ui.space[1] },
  },
  codeBox: { borderRadius: ui.space[2], backgroundColor: theme.colors.surface },
  codeContent: { paddingHorizontal: ui.space[3], paddingVertical: ui.space[2] },
  code: { ...ui.type.code, ...Typography.mono(), color: theme.colors.text, _web: { whiteSpace: 'pre' } },
  options: { gap: ui.space[2], paddingBottom: ui.space[1] },
  option: {
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.surface,
  },
  optionLabel: { ...ui.type.body, ...semiBoldText(), textAlign: 'center', color: theme.colors.text },
}));
