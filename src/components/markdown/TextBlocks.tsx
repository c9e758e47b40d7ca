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
import { LIST_BULLET, type ListBlock, type ListItem, listItems } from './listItems';
import type { HeaderLevel, MarkdownSpan } from './markdownModel';
import { RenderSpans } from './RenderSpans';

type Spans = readonly MarkdownSpan[];

/** The text wraps beside the marker, however narrow the row is. */
export const LIST_ITEM_TEXT_FLEX = { flexGrow: 1, flexShrink: 1, flexBasis: 'auto', minWidth: 0 } as const;
/** How many items of a very long list render together, so that it never blocks the page. */
const GROUP_ITEMS = 60;
/** Lists nested more deeply are indented no further, or nothing would be left of a phone's line. */
export const MAX_LIST_INDENTS = 6;
/**
 * One level of nesting. An item at depth 8 gets the same margin as one at depth 6, because ItemRow
 * caps the depth at `MAX_LIST_INDENTS`.
 */
export const LIST_INDENT = ui.space[6];

type TextBlockProps = {
  spans: Spans;
  selectable: boolean;
  /** Without it, a path is shown as plain text. */
  onLocalFilePress?: (path: string) => void;
};

/**
 * A card replaces the whole paragraph, including words around an attachment link. Local paths are
 * only looked for when there is a handler to open them, while attachments need none.
 */
export function RenderTextBlock({ spans, selectable, onLocalFilePress }: TextBlockProps) {
  const file = textBlockFileCard(spans, !!onLocalFilePress);
  if (file?.kind === 'attachment') return <FileDownloadCard {...file} />;
  // What is left here is a local file. Testing the handler again narrows its type for `onPress`.
  if (file && onLocalFilePress) return <LocalFileCard path={file.path} onPress={onLocalFilePress} />;
  return (
    <Text selectable={selectable} style={[styles.text, styles.paragraph]}>
      <RenderSpans spans={spans} baseStyle={styles.text} />
    </Text>
  );
}

type HeaderBlockProps = { level: HeaderLevel; spans: Spans; selectable: boolean };

export function RenderHeaderBlock({ level, spans, selectable }: HeaderBlockProps) {
  // The level picks the key, so `headerStyles` needs an entry from h1 to h6 for each level. The
  // spans get the same style as their base.
  const style = headerStyles[`h${level}`];
  return (
    <Text role="heading" aria-level={level} selectable={selectable} style={style}>
      <RenderSpans spans={spans} baseStyle={style} />
    </Text>
  );
}

/**
 * Splits the items into groups and draws only the first `drawn` of them. A list of 130 items has
 * groups of 60, 60 and 10.
 */
export function RenderListBlock({ block, selectable }: { block: ListBlock; selectable: boolean }) {
  const groups = groupsOf(listItems(block));
  const drawn = useGrowingCount(groups.length, 1);
  // Used between the items of a group and again as padding above each later group, so the seam
  // between two groups can't be seen. It is padding because the children of a `blockColumn` must
  // have no margins.
  const gap = block.type === 'list' ? ui.space[1] : 1;
  return (
    <View role="list" style={styles.list}>
      {groups.slice(0, drawn).map((group, index) => (
        <View key={index} style={{ gap, paddingTop: index > 0 ? gap : 0 }}>
          <ItemRows items={group} selectable={selectable} />
        </View>
      ))}
    </View>
  );
}

type ItemRowsProps = { items: readonly ListItem[]; selectable: boolean };

/**
 * `groupsOf` builds new arrays on each render, so comparing by reference would never match.
 * Comparing by value lets finished groups keep their output while the last one grows.
 */
const ItemRows = memo(function ItemRows({ items, selectable }: ItemRowsProps) {
  return items.map((item, index) => <ItemRow key={index} item={item} selectable={selectable} />);
}, plainDataEqual);

/** Compared by value: while a list streams in, only the item that grows renders. */
const ItemRow = memo(function ItemRow({ item, selectable }: { item: ListItem; selectable: boolean }) {
  const { theme } = useUnistyles();
  // `checked` has three states: undefined means no task, while false still draws an empty box.
  // Hence the comparisons with undefined instead of a test for truth.
  const { depth, marker, checked, spans } = item;
  // A bullet stands in a column of its own with a fixed width. Any other marker is written into
  // the item's text, followed by a space, and is left out if the item is a task.
  const hasBullet = marker === LIST_BULLET;
  return (
    <View
      role="listitem"
      testID="markdown-list-item"
      style={[styles.item, depth > 0 && { marginLeft: Math.min(depth, MAX_LIST_INDENTS) * LIST_INDENT }]}
    >
      {checked !== undefined && (
        <View
          role="img"
          aria-label={t(checked ? 'chatList.taskDone' : 'chatList.taskOpen')}
          style={styles.task}
        >
          <Icon
            name={checked ? 'checkbox-outline' : 'square-outline'}
            size={16}
            color={theme.colors.textSecondary}
          />
        </View>
      )}
      {hasBullet && <Text style={[styles.text, styles.bullet]}>{marker}</Text>}
      <Text selectable={selectable} style={[styles.text, LIST_ITEM_TEXT_FLEX]}>
        {checked === undefined && !hasBullet && `${marker} `}
        <RenderSpans spans={spans} baseStyle={styles.text} />
      </Text>
    </View>
  );
}, plainDataEqual);

/**
 * Boundaries lie at multiples of `GROUP_ITEMS`, so appending an item changes only the last group
 * or starts a new one: 61 items give groups of 60 and 1. An empty list gives no groups.
 */
function groupsOf(items: readonly ListItem[]): (readonly ListItem[])[] {
  return Array.from({ length: Math.ceil(items.length / GROUP_ITEMS) }, (_, group) =>
    items.slice(group * GROUP_ITEMS, (group + 1) * GROUP_ITEMS),
  );
}

/**
 * The task box is as high as one line of chat text and centres its icon, which keeps the icon
 * level with the first line when the item wraps.
 */
const styles = StyleSheet.create((theme) => ({
  text: { ...ui.type.chat, ...Typography.default(), color: theme.colors.text },
  paragraph: { marginVertical: BLOCK_MARGIN },
  list: { ...blockColumn, marginBottom: BLOCK_MARGIN },
  item: { flexDirection: 'row', alignItems: 'flex-start' },
  bullet: { width: ui.space[4], flexShrink: 0 },
  task: {
    width: ui.space[6],
    height: ui.type.chat.lineHeight,
    flexShrink: 0,
    justifyContent: 'center',
  },
}));

const headerStyles = StyleSheet.create((theme) => {
  // Headings keep the usual bottom margin unless they pass their own. h5 and h6 pass 0 for both
  // margins and so sit directly against their neighbours.
  const heading = (size: TypeToken, marginTop: number, marginBottom: number = BLOCK_MARGIN) => ({
    ...size,
    ...semiBoldText(),
    marginTop,
    marginBottom,
    color: theme.colors.text,
  });
  return {
    h1: heading(ui.type.title, 2 * BLOCK_MARGIN),
    h2: heading(ui.type.heading, 2 * BLOCK_MARGIN),
    h3: heading(ui.type.body, 2 * BLOCK_MARGIN),
    h4: heading(ui.type.bodySmall, BLOCK_MARGIN),
    h5: heading(ui.type.label, 0, 0),
    h6: heading(ui.type.caption, 0, 0),
  };
});
