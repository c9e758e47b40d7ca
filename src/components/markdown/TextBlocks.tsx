/** Paragraphs, headings and lists. */
import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { useGrowingCount } from '@/hooks/useGrowingCount';
import { t } from '@/text';
import { type TypeToken, ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { BLOCK_MARGIN, blockColumn } from './blockColumn';
import { FileDownloadCard } from './FileDownloadCard';
import { textBlockFileCard } from './fileCardTarget';
import { LocalFileCard } from './LocalFileCard';
import { type ListBlock, type ListItem, listItems } from './listItems';
import type { HeaderLevel, MarkdownSpan } from './markdownModel';
import { RenderSpans } from './RenderSpans';

type Spans = readonly MarkdownSpan[];

/** The text wraps beside the marker, however narrow the row is. */
export const LIST_ITEM_TEXT_FLEX = { flexGrow: 1, flexShrink: 1, flexBasis: 'auto', minWidth: 0 } as const;
/** How many items of a very long list render together, so that it never blocks the page. */
const GROUP_ITEMS = 60;
const MARKER_CHARACTER_WIDTH = 8;
/** Lists nested more deeply are indented no further, or nothing would be left of a phone's line. */
export const MAX_LIST_INDENTS = 6;

type TextBlockProps = {
  spans: Spans;
  selectable: boolean;
  /** Without it, a path is shown as plain text. */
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
  const groups = groupsOf(items);
  const drawn = useGrowingCount(groups.length, 1);
  const markerWidth = widthOfLongestMarker(items);
  // Items of several paragraphs need more room between them than within.
  const isLoose = items.some(({ spans }) => spans.some(({ text }) => text.includes('\n')));
  const gap = isLoose ? styles.looseItems : styles.items;
  return (
    <View role="list" style={styles.list}>
      {groups.slice(0, drawn).map((group, index) => (
        <View key={index} style={[gap, index > 0 && styles.nextGroup]}>
          <ItemRows items={group} markerWidth={markerWidth} selectable={selectable} />
        </View>
      ))}
    </View>
  );
}

type ItemRowsProps = { items: readonly ListItem[]; markerWidth: number; selectable: boolean };

const ItemRows = memo(function ItemRows({ items, ...look }: ItemRowsProps) {
  return items.map((item, index) => <ItemRow key={index} item={item} {...look} />);
}, plainDataEqual);

type ItemRowProps = { item: ListItem; markerWidth: number; selectable: boolean };

/** Compared by value: while a list streams in, only the item that grows renders. */
const ItemRow = memo(function ItemRow({ item, markerWidth, selectable }: ItemRowProps) {
  const { theme } = useUnistyles();
  const { depth, marker, checked, spans } = item;
  return (
    <View
      role="listitem"
      testID="markdown-list-item"
      style={[styles.item, depth > 0 && { marginLeft: Math.min(depth, MAX_LIST_INDENTS) * markerWidth }]}
    >
      {checked === undefined ? (
        <Text style={[styles.text, styles.marker, { width: markerWidth }]}>{marker}</Text>
      ) : (
        <View
          role="img"
          aria-label={t(checked ? 'chatList.taskDone' : 'chatList.taskOpen')}
          style={[styles.task, { width: markerWidth }]}
        >
          <Icon
            name={checked ? 'checkbox-outline' : 'square-outline'}
            size={16}
            color={theme.colors.textSecondary}
          />
        </View>
      )}
      <Text selectable={selectable} style={[styles.text, LIST_ITEM_TEXT_FLEX]}>
        <RenderSpans spans={spans} baseStyle={styles.text} />
      </Text>
    </View>
  );
}, plainDataEqual);

function groupsOf(items: readonly ListItem[]): (readonly ListItem[])[] {
  return Array.from({ length: Math.ceil(items.length / GROUP_ITEMS) }, (_, group) =>
    items.slice(group * GROUP_ITEMS, (group + 1) * GROUP_ITEMS),
  );
}

/** All texts of a list are aligned, and each nested list begins below the text of its item. */
function widthOfLongestMarker(items: readonly ListItem[]): number {
  const longest = items.reduce(
    (length, { marker, checked }) => Math.max(length, checked === undefined ? marker.length : 2),
    1,
  );
  return (longest + 1) * MARKER_CHARACTER_WIDTH;
}

const styles = StyleSheet.create((theme) => ({
  text: { ...ui.type.chat, ...Typography.default(), color: theme.colors.text },
  paragraph: { marginVertical: BLOCK_MARGIN },
  list: { ...blockColumn, marginVertical: BLOCK_MARGIN },
  items: { gap: ui.space[1] },
  nextGroup: { paddingTop: ui.space[1] },
  looseItems: { gap: ui.space[3] },
  item: { flexDirection: 'row', alignItems: 'flex-start' },
  marker: { flexShrink: 0 },
  task: { height: ui.type.chat.lineHeight, flexShrink: 0, justifyContent: 'center' },
}));

const headerStyles = StyleSheet.create((theme) => {
  const heading = (size: TypeToken, marginTop: number) => ({
    ...size,
    ...semiBoldText(),
    marginTop,
    marginBottom: BLOCK_MARGIN,
    color: theme.colors.text,
  });
  return {
    h1: heading(ui.type.title, 2 * BLOCK_MARGIN),
    h2: heading(ui.type.heading, 2 * BLOCK_MARGIN),
    h3: heading(ui.type.body, 2 * BLOCK_MARGIN),
    h4: heading(ui.type.bodySmall, BLOCK_MARGIN),
    h5: heading(ui.type.label, BLOCK_MARGIN),
    h6: heading(ui.type.caption, BLOCK_MARGIN),
  };
});
