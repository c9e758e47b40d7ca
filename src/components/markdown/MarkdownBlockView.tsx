/** Renders one block by its type. */
import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { InlineUiActions } from '@/components/generativeUi/inlineUiActions';
import { ErrorBoundary } from '@/components/ui/ErrorBoundary';
import { onDemand } from '@/components/ui/onDemand';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { BLOCK_MARGIN } from './blockColumn';
import { RenderCodeBlock } from './CodeBlock';
import { RenderMathBlock } from './MathBlocks';
import { MermaidRenderer } from './MermaidRenderer';
import type { MarkdownBlock } from './markdownModel';
import { RenderOptionsBlock } from './OptionsBlock';
import { RenderTableBlock } from './TableBlock';
import {
  LIST_INDENT,
  MAX_LIST_INDENTS,
  RenderHeaderBlock,
  RenderListBlock,
  RenderTextBlock,
} from './TextBlocks';

const InlineUiBlock = onDemand(
  async () => (await import('@/components/generativeUi/inline/InlineUiBlock')).InlineUiBlock,
);
const A2uiSurfaceBlock = onDemand(
  async () => (await import('@/components/generativeUi/a2ui/A2uiSurfaceBlock')).A2uiSurfaceBlock,
);
const McpUiResourceBlock = onDemand(
  async () => (await import('@/components/generativeUi/McpUiResourceBlock')).McpUiResourceBlock,
);
const HtmlWidgetBlock = onDemand(
  async () => (await import('@/components/generativeUi/HtmlWidgetBlock')).HtmlWidgetBlock,
);
const SubmitCard = onDemand(async () => (await import('@/components/generativeUi/SubmitCard')).SubmitCard);

/** These blocks have no margins of their own. */
const INTERFACES: ReadonlySet<MarkdownBlock['type']> = new Set<MarkdownBlock['type']>([
  'inline-ui',
  'a2ui',
  'mcp-ui-resource',
]);

export type MarkdownBlockViewProps = {
  block: MarkdownBlock;
  selectable: boolean;
  actions: InlineUiActions;
  /** The index of a widget among those of its text, or of a panel among the equal ones. */
  widgetIndex?: number;
  onOptionPress?: (option: { title: string }) => unknown;
  onLocalFilePress?: (path: string, paths?: readonly string[]) => void;
  /** All the files that the text names, when there are several. */
  localPaths?: readonly string[];
  /** Whether a quotation begins or ends with this block. */
  quoteStarts?: boolean;
  quoteEnds?: boolean;
};

/** Compared by value: parsing makes new blocks each time, but while a text streams in only the last one changes. */
export const MarkdownBlockView = memo(function MarkdownBlockView(props: MarkdownBlockViewProps) {
  const { block, quoteStarts, quoteEnds } = props;
  const { quoted = 0, listed = 0 } = block;
  let view = (
    <ErrorBoundary content={block} fallback={<BlockSource block={block} />}>
      <BlockContent {...props} />
    </ErrorBoundary>
  );
  if (INTERFACES.has(block.type)) view = <View style={styles.interface}>{view}</View>;
  // Lists have no margin above.
  const movesMargin = quoteStarts && block.type !== 'list' && block.type !== 'numbered-list';
  for (let depth = quoted; depth > 0; depth -= 1) {
    view = (
      <View style={[styles.quote, movesMargin && styles.spaceAbove, quoteEnds && styles.spaceBelow]}>
        <View style={styles.quoteStroke} />
        <View style={[movesMargin && styles.noSpaceAbove, quoteEnds && styles.noSpaceBelow]}>{view}</View>
      </View>
    );
  }
  const indents = Math.min(listed, MAX_LIST_INDENTS);
  return indents > 0 ? <View style={{ marginLeft: indents * LIST_INDENT }}>{view}</View> : view;
}, plainDataEqual);

function BlockContent(props: MarkdownBlockViewProps) {
  const { block, selectable, actions, widgetIndex = 0, onOptionPress, onLocalFilePress, localPaths } = props;
  switch (block.type) {
    case 'text':
      return (
        <RenderTextBlock
          spans={block.content}
          selectable={selectable}
          onLocalFilePress={onLocalFilePress && ((path) => onLocalFilePress(path, localPaths))}
        />
      );
    case 'header':
      return <RenderHeaderBlock level={block.level} spans={block.content} selectable={selectable} />;
    case 'horizontal-rule':
      return <View role="separator" style={styles.rule} />;
    case 'list':
    case 'numbered-list':
      return <RenderListBlock block={block} selectable={selectable} />;
    case 'code-block':
      return <RenderCodeBlock content={block.content} language={block.language} selectable={selectable} />;
    case 'table':
      return <RenderTableBlock headers={block.headers} rows={block.rows} selectable={selectable} />;
    case 'math':
      return <RenderMathBlock tex={block.content} raw={block.raw} selectable={selectable} />;
    case 'options':
      return <RenderOptionsBlock items={block.items} {...{ selectable, onOptionPress }} />;
    case 'mermaid':
      return <MermaidRenderer content={block.content} />;
    case 'inline-ui':
      return (
        <InlineUiBlock
          source={block.content}
          incomplete={block.incomplete}
          actions={actions}
          index={widgetIndex}
        />
      );
    case 'a2ui':
      return <A2uiSurfaceBlock source={block.content} incomplete={block.incomplete} actions={actions} />;
    case 'mcp-ui-resource':
      return <McpUiResourceBlock source={block.content} actions={actions} />;
    case 'html-widget':
      return (
        <HtmlWidgetBlock
          source={block.content}
          incomplete={block.incomplete}
          actions={actions}
          index={widgetIndex}
        />
      );
    case 'norvo-submit':
      return <SubmitCard content={block.content} />;
  }
}

/** Shown for a block that failed to render. */
function BlockSource({ block }: { block: MarkdownBlock }) {
  const source = 'content' in block && typeof block.content === 'string' ? block.content : null;
  return source && <Text style={styles.source}>{source}</Text>;
}

const styles = StyleSheet.create((theme) => ({
  rule: {
    height: StyleSheet.hairlineWidth,
    marginVertical: BLOCK_MARGIN,
    backgroundColor: theme.colors.divider,
  },
  interface: { marginVertical: BLOCK_MARGIN },
  source: { ...ui.type.code, ...Typography.mono(), marginVertical: BLOCK_MARGIN, color: theme.colors.text },
  quote: { paddingLeft: ui.space[4] },
  quoteStroke: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: 0,
    width: 3,
    opacity: 0.3,
    backgroundColor: theme.colors.textSecondary,
  },
  // These keep a quotation's stroke as high as its text, and unbroken between its blocks.
  spaceAbove: { marginTop: BLOCK_MARGIN },
  spaceBelow: { marginBottom: BLOCK_MARGIN },
  noSpaceAbove: { marginTop: -BLOCK_MARGIN },
  noSpaceBelow: { marginBottom: -BLOCK_MARGIN },
}));
