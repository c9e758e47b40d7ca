/** Renders markdown as native blocks. */
import { memo, type ReactNode, type Ref } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { InlineUiActions } from '@/components/generativeUi/inlineUiActions';
import { onDemand } from '@/components/ui/onDemand';
import { useGrowingCount } from '@/hooks/useGrowingCount';
import { BLOCK_MARGIN, blockColumn } from './blockColumn';
import { attachmentCardName, textBlockFileCard } from './fileCardTarget';
import { MarkdownBlockView, type MarkdownBlockViewProps } from './MarkdownBlockView';
import { AttachmentGroupContext, type AttachmentGroupEntry, MarkdownViewContext } from './markdownContext';
import type { MarkdownBlock } from './markdownModel';
import { markdownPlainText } from './markdownPlainText';
import { openMarkdownLink } from './openMarkdownLink';
import { parseMarkdown } from './parseMarkdown';
import { InPlaceSelectableText } from './selection/InPlaceSelectableText';

const MarkdownWindow = onDemand(async () => (await import('./MarkdownWindow')).MarkdownWindow);

/** More than almost any text has. Further blocks may appear a moment after the rest. */
const BLOCKS_AT_ONCE = 500;

type TextRange = { start: number; end: number };

export type MarkdownViewProps = {
  markdown: string;
  sessionId?: string;
  messageId?: string;
  /** How many equal texts stand before this one, if it is a part of a longer text. */
  copy?: number;
  /** Only for the words that a conversation's agent says to the user. */
  author?: 'agent';
  onOptionPress?: (option: { title: string }) => unknown;
  /** `paths` are all the paths of the text, if it names several. */
  onLocalFilePress?: (path: string, paths?: readonly string[]) => void;
  /** The paths in the text are on this computer. */
  canUseLocalFilesystem?: boolean;
  resolveLocalFilePath?: (path: string) => string;
  /** Handles every press on a link of the text, in place of the usual handler. */
  onDocumentLink?: (url: string) => void;
  /** The platform must not start a selection of its own. */
  bubbleOwnsLongPress?: boolean;
  /** Shows the whole text as one plain text with selection handles. */
  inPlaceSelection?: boolean;
  initialSelection?: TextRange;
  /** Another key starts a new selection. */
  selectionKey?: number;
  onSelectedTextChange?: (text: string, range: TextRange, dragging: boolean) => void;
  onSelectionLayout?: (event: LayoutChangeEvent) => void;
  /** Filled with the place of each block in the container, by the block's index. */
  blockLayouts?: Map<number, { y: number; height: number }>;
  containerRef?: Ref<View>;
  /**
   * For long documents: the text gets a scroll view of this height, in which only blocks near the viewport are mounted.
   */
  viewportHeight?: number;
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
    <View
      ref={containerRef}
      collapsable={false}
      onLayout={onSelectionLayout}
      style={[styles.stretching, styles.paragraph]}
    >
      <InPlaceSelectableText
        key={selectionKey}
        text={text}
        initialSelection={initialSelection}
        onSelectionChange={report}
      />
    </View>
  );
}

function Blocks(props: MarkdownViewProps) {
  const { markdown, sessionId, messageId, author, bubbleOwnsLongPress, onOptionPress, onLocalFilePress } =
    props;
  const { copy = 0, onDocumentLink, canUseLocalFilesystem = false, resolveLocalFilePath } = props;
  const { blockLayouts, containerRef, viewportHeight } = props;
  const blocks = parseMarkdown(markdown);
  const drawnBlocks = useGrowingCount(blocks.length, BLOCKS_AT_ONCE);
  const localPaths = onLocalFilePress ? localPathsOf(blocks) : [];
  const actions: InlineUiActions = {
    author,
    sessionId,
    messageId,
    onSend: onOptionPress && ((title) => onOptionPress({ title })),
    onOpenUrl: (url) => openMarkdownLink(url, sessionId),
  };
  const shared: Omit<MarkdownBlockViewProps, 'block'> = {
    selectable: !bubbleOwnsLongPress,
    actions,
    onOptionPress,
    onLocalFilePress,
    localPaths: localPaths.length > 1 ? localPaths : undefined,
  };
  const drawn = blocks
    .slice(0, viewportHeight === undefined ? drawnBlocks : undefined)
    .map((block, index) => (
      <MarkdownBlockView
        key={index}
        {...shared}
        block={block}
        widgetIndex={widgetIndexOf(block, blocks, copy)}
        quoteStarts={block.quoted ? !blocks[index - 1]?.quoted : undefined}
        quoteEnds={block.quoted ? !blocks[index + 1]?.quoted : undefined}
      />
    ));

  return (
    <MarkdownViewContext value={{ sessionId, onDocumentLink, canUseLocalFilesystem, resolveLocalFilePath }}>
      <AttachmentGroupContext value={attachmentGroupOf(blocks)}>
        {viewportHeight === undefined ? (
          <View
            ref={containerRef}
            collapsable={false}
            style={[
              styles.column,
              bubbleOwnsLongPress && blocks.every(({ type }) => type === 'text')
                ? styles.hugging
                : styles.stretching,
            ]}
          >
            {drawn.map((view, index) => (
              <BlockFrame key={index} index={index} blockLayouts={blockLayouts}>
                {view}
              </BlockFrame>
            ))}
          </View>
        ) : (
          <MarkdownWindow height={viewportHeight} blocks={drawn} />
        )}
      </AttachmentGroupContext>
    </MarkdownViewContext>
  );
}

type BlockFrameProps = Pick<MarkdownViewProps, 'blockLayouts'> & { index: number; children: ReactNode };

/** Contains the margins of its block. */
function BlockFrame({ index, blockLayouts, children }: BlockFrameProps) {
  const note =
    blockLayouts &&
    (({ nativeEvent: { layout } }: LayoutChangeEvent) =>
      blockLayouts.set(index, { y: layout.y, height: layout.height }));
  return <View onLayout={note}>{children}</View>;
}

function widgetIndexOf(
  block: MarkdownBlock,
  blocks: readonly MarkdownBlock[],
  copy: number,
): number | undefined {
  if (block.type === 'html-widget') return blocks.filter(({ type }) => type === block.type).indexOf(block);
  if (block.type !== 'inline-ui') return undefined;
  const equal = blocks.filter((other) => other.type === block.type && other.content === block.content);
  return copy + equal.indexOf(block);
}

function attachmentGroupOf(blocks: readonly MarkdownBlock[]): AttachmentGroupEntry[] | null {
  const group = blocks.flatMap((block): AttachmentGroupEntry | [] => {
    const file = block.type === 'text' ? textBlockFileCard(block.content, false) : null;
    if (file?.kind !== 'attachment') return [];
    return { name: attachmentCardName(file), fileId: file.fileId, url: file.url };
  });
  return group.length > 1 ? group : null;
}

function localPathsOf(blocks: readonly MarkdownBlock[]): string[] {
  const paths = blocks.flatMap((block) => {
    const file = block.type === 'text' ? textBlockFileCard(block.content, true) : null;
    return file?.kind === 'local' ? file.path : [];
  });
  return [...new Set(paths)];
}

const styles = StyleSheet.create({
  column: blockColumn,
  paragraph: { marginVertical: BLOCK_MARGIN },
  stretching: { alignSelf: 'stretch', minWidth: 0 },
  // A URL too long for a line would otherwise overflow its bubble.
  hugging: { alignSelf: 'flex-start', flexShrink: 1, minWidth: 0, maxWidth: '100%' },
});
