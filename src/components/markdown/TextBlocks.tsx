/** Paragraphs, headings and lists. */
import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { useGrowingCount } from '@/hooks/useGrowingCount';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { isAlike } from '@/utils/isAlike';
import { FileDownloadCard } from './FileDownloadCard';
import { textBlockFileCard } from './fileCardTarget';
import { LocalFileCard } from './LocalFileCard';
import { type ListBlock, type ListItem, listItems } from './listItems';
import type { HeaderLevel, MarkdownSpan } from './markdownModel';
import { RenderSpans } from './RenderSpans';

type Spans = readonly MarkdownSpan[];

/** Wraps beside the marker, however narrow the row. */
export const LIST_ITEM_TEXT_FLEX = { flexGrow: 1, flexShrink: 1, flexBasis: 'auto', minWidth: 0 } as const;
const ITEMS_AT_ONCE = 60;
const MARKER_CHARACTER_WIDTH = 8;

type TextBlockProps = {
  spans: Spans;
  selectable: boolean;
  /** Without it a path is only a text. */
  onLocalFilePress?: (path: string) => void;
};

export function RenderTextBlock({ spans, selectable, onLocalFilePress }: TextBlockProps) {
  const file = textBlockFileCard(spans, !!onLocalFilePress);
  if (file?.kind === 'attachment') return <FileDownloadCard {...file} />;
  if (file && onLocalFilePress) return <LocalFileCard path={file.path} onPress={onLocalFilePress} />;
  return (
    <Text selectable={selectable} style={[styles.text, styles.paragraph]}>
      <RenderSpans spans={spans} baseStyle={styles.text} />
    </Text>
  );
}

type HeaderBlockProps = { level: HeaderLevel; spans: Spans; selectable: boolean };

export function RenderHeaderBlock({ level, spans, selectable }: HeaderBlockProps) {
  const style = headerStyles[`h${level}`];
  return (
    <Text role="heading" aria-level={level} selectable={selectable} style={style}>
      <RenderSpans spans={spans} baseStyle={style} />
    </Text>
  );
}

export function RenderListBlock({ block, selectable }: { block: ListBlock; selectable: boolean }) {
  const items = listItems(block);
  const drawn = useGrowingCount(items.length, ITEMS_AT_ONCE);
  const markerWidth = widthOfLongestMarker(items);
  // Items of several paragraphs need more room between them than within.
  const isLoose = items.some(({ spans }) => spans.some(({ text }) => text.includes('\n')));
  return (
    <View role="list" style={[styles.list, isLoose && styles.looseList]}>
      {items.slice(0, drawn).map((item, index) => (
        <ItemRow key={index} item={item} markerWidth={markerWidth} selectable={selectable} />
      ))}
    </View>
  );
}

type ItemRowProps = { item: ListItem; markerWidth: number; selectable: boolean };

/** While a list streams in, only the item that grows is drawn again. */
const ItemRow = memo(function ItemRow({ item, markerWidth, selectable }: ItemRowProps) {
  const { theme } = useUnistyles();
  const { depth, marker, checked, spans } = item;
  return (
    <View
      role="listitem"
      testID="markdown-list-item"
      style={[styles.item, { marginLeft: depth * markerWidth }]}
    >
      <View style={{ width: markerWidth }}>
        {checked === undefined ? (
          <Text style={styles.marker}>{marker}</Text>
        ) : (
          <View style={styles.task}>
            <Icon
              name={checked ? 'checkbox-outline' : 'square-outline'}
              size={16}
              color={theme.colors.textSecondary}
            />
          </View>
        )}
      </View>
      <Text selectable={selectable} style={[styles.text, LIST_ITEM_TEXT_FLEX]}>
        <RenderSpans spans={spans} baseStyle={styles.text} />
      </Text>
    </View>
  );
}, isAlike);

/** All texts of a list are in line, and each list within it begins below the text of its item. */
function widthOfLongestMarker(items: readonly ListItem[]): number {
  const longest = items.reduce(
    (length, { marker, checked }) => Math.max(length, checked === undefined ? marker.length : 2),
    1,
  );
  return (longest + 1) * MARKER_CHARACTER_WIDTH;
}

const heading = { ...semiBoldText(), marginBottom: ui.space[2] };

const styles = StyleSheet.create((theme) => ({
  text: { ...ui.type.chat, ...Typography.default(), color: theme.colors.text },
  paragraph: { marginVertical: ui.space[2] },
  list: { gap: ui.space[1], marginVertical: ui.space[2] },
  looseList: { gap: ui.space[3] },
  item: { flexDirection: 'row', alignItems: 'flex-start' },
  marker: { ...ui.type.chat, ...Typography.default(), color: theme.colors.textSecondary },
  task: { height: ui.type.chat.lineHeight, justifyContent: 'center' },
}));

const headerStyles = StyleSheet.create((theme) => ({
  h1: { ...ui.type.title, ...heading, marginTop: ui.space[4], color: theme.colors.text },
  h2: { ...ui.type.heading, ...heading, marginTop: ui.space[4], color: theme.colors.text },
  h3: { ...ui.type.body, ...heading, marginTop: ui.space[4], color: theme.colors.text },
  h4: { ...ui.type.bodySmall, ...heading, marginTop: ui.space[2], color: theme.colors.text },
  h5: { ...ui.type.label, ...heading, marginTop: ui.space[2], color: theme.colors.text },
  h6: { ...ui.type.caption, ...heading, marginTop: ui.space[2], color: theme.colors.text },
}));
