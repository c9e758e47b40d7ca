/** What changed between two texts, line by line. */
import { memo, type ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { SidewaysScroll } from '@/components/markdown/SidewaysScroll';
import { RNText } from '@/components/ui/Text';
import { useGrowingPieces } from '@/hooks/useGrowingCount';
import { useSetting } from '@/sync/store/settingsHooks';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';
import { calculateUnifiedDiff, DIFF_CONTEXT_LINES, type DiffHunk, type DiffLine } from './unifiedDiff';

type DiffLook = {
  showLineNumbers?: boolean;
  showPlusMinusSymbols?: boolean;
  /** By default each line stays on one row. */
  wrapLines?: boolean;
};

type DiffTexts = { oldText: string; newText: string };

type DiffViewProps = DiffTexts & DiffLook & { contextLines?: number; style?: StyleProp<ViewStyle> };

/**
 * Rows that are rendered at once. The rest of a long diff follows in pieces of this size, so that it never blocks the
 * page.
 */
const ROWS_AT_ONCE = 60;
const ROW_HEIGHT = ui.type.label.lineHeight;
const LINE_NUMBER_COLUMNS = 3;
const SYMBOL = { add: ' + ', remove: ' - ', normal: '   ' } as const;

export function DiffView({
  oldText,
  newText,
  contextLines = DIFF_CONTEXT_LINES,
  showLineNumbers = true,
  showPlusMinusSymbols = true,
  wrapLines = false,
  style,
}: DiffViewProps) {
  const rows = rowsOf(oldText, newText, contextLines);
  const pieces = useGrowingPieces(rows.length, ROWS_AT_ONCE);
  const missing = rows.length - pieces.length * ROWS_AT_ONCE;
  return (
    <View style={[styles.container, style]}>
      {pieces.map((from) => (
        <DiffRows
          key={from}
          rows={rows}
          from={from}
          showLineNumbers={showLineNumbers}
          showPlusMinusSymbols={showPlusMinusSymbols}
          wrapLines={wrapLines}
        />
      ))}
      {missing > 0 && <View style={{ height: missing * ROW_HEIGHT }} />}
    </View>
  );
}

/**
 * The user chooses between wrapping long lines and scrolling sideways. But nobody scrolls to what they don't expect, so
 * a change that waits for permission shows all of each line.
 */
export function useWrappedLines({ permission }: Pick<ToolCall, 'permission'>): boolean {
  return useSetting('wrapLinesInDiffs') || permission?.status === 'pending';
}

/** A diff within a tool's view. */
export function ToolDiffView({
  tool,
  showLineNumbers = false,
  showPlusMinusSymbols = false,
  style,
  ...texts
}: DiffTexts & Omit<DiffLook, 'wrapLines'> & { tool: ToolCall; style?: StyleProp<ViewStyle> }) {
  const wrapLines = useWrappedLines(tool);
  return (
    <DiffScroll enabled={!wrapLines} content={texts.newText}>
      <DiffView
        {...texts}
        showLineNumbers={showLineNumbers}
        showPlusMinusSymbols={showPlusMinusSymbols}
        wrapLines={wrapLines}
        style={style}
      />
    </DiffScroll>
  );
}

type DiffScrollProps = { enabled: boolean; content: string; children: ReactNode };

/** Scrolls its content sideways if that is wider than the available space. */
export function DiffScroll({ enabled, content, children }: DiffScrollProps) {
  if (!enabled) return <View style={styles.fullWidth}>{children}</View>;
  return (
    <SidewaysScroll content={content} contentContainerStyle={styles.scrolled}>
      {children}
    </SidewaysScroll>
  );
}

type Row = DiffLine | { type: 'header'; content: string };

function rowsOf(oldText: string, newText: string, contextLines: number): Row[] {
  const { hunks } = calculateUnifiedDiff(revealHidden(oldText), revealHidden(newText), contextLines);
  return hunks.flatMap((hunk, index) => (index === 0 ? hunk.lines : [headerOf(hunk), ...hunk.lines]));
}

function headerOf({ oldStart, oldLines, newStart, newLines }: DiffHunk): Row {
  return { type: 'header', content: `@@ -${oldStart},${oldLines} +${newStart},${newLines} @@` };
}

type DiffRowsProps = Required<DiffLook> & { rows: readonly Row[]; from: number };

const DiffRows = memo(function DiffRows({ rows, from, ...look }: DiffRowsProps) {
  return (
    <View>
      {rows.slice(from, from + ROWS_AT_ONCE).map((row, index) =>
        row.type === 'header' ? (
          <RNText key={index} style={[styles.row, styles.header, !look.wrapLines && styles.oneLine]}>
            {row.content}
          </RNText>
        ) : (
          <DiffRow key={index} line={row} {...look} />
        ),
      )}
    </View>
  );
});

function DiffRow({
  line,
  showLineNumbers,
  showPlusMinusSymbols,
  wrapLines,
}: Required<DiffLook> & { line: DiffLine }) {
  return (
    <RNText
      numberOfLines={wrapLines ? undefined : 1}
      style={[
        styles.row,
        styles[line.type],
        showLineNumbers && styles.numbered,
        !wrapLines && styles.oneLine,
      ]}
    >
      {showLineNumbers && (
        <RNText style={styles.lineNumber}>
          {String(line.oldLineNumber ?? line.newLineNumber).padStart(LINE_NUMBER_COLUMNS)}
        </RNText>
      )}
      {showPlusMinusSymbols && SYMBOL[line.type]}
      {renderLineContent(line)}
    </RNText>
  );
}

function renderLineContent({ content, tokens }: DiffLine) {
  if (!tokens) return withLeadingDots(content.trimEnd());
  const first = tokens.findIndex(({ value }) => value);
  return tokens.map(({ value, added, removed }, index) => (
    <RNText key={index} style={[added && styles.inlineAdded, removed && styles.inlineRemoved]}>
      {index === first ? withLeadingDots(value) : value}
    </RNText>
  ));
}

/** Makes the spaces at the beginning of a line visible, to show changes of indentation. */
function withLeadingDots(text: string) {
  const blanks = text.search(/[^ ]|$/);
  if (blanks === 0) return text;
  return (
    <>
      <RNText style={styles.leadingDot}>{'·'.repeat(blanks)}</RNText>
      {text.slice(blanks)}
    </>
  );
}

const styles = StyleSheet.create((theme) => {
  const { diff, chat } = theme.colors;
  return {
    container: { flexGrow: 1, overflow: 'hidden', backgroundColor: chat.panel },
    fullWidth: { width: '100%' },
    scrolled: { minWidth: '100%' },
    row: {
      ...ui.type.label,
      ...Typography.mono(),
      minHeight: ROW_HEIGHT,
      paddingHorizontal: ui.space[2],
    },
    oneLine: { _web: { whiteSpace: 'pre' } },
    header: {
      ...ui.type.caption,
      paddingVertical: 1,
      color: diff.hunkHeaderText,
      backgroundColor: diff.hunkHeaderBg,
    },
    add: { color: diff.addedText, backgroundColor: diff.addedBg },
    remove: { color: diff.removedText, backgroundColor: diff.removedBg },
    normal: { color: diff.contextText, backgroundColor: diff.contextBg },
    // An inline element's background would leave stripes between the rows.
    lineNumber: {
      color: diff.lineNumberText,
      backgroundColor: diff.lineNumberBg,
      _web: { display: 'inline-block', paddingRight: ui.space[1] },
    },
    numbered: { paddingLeft: 0 },
    inlineAdded: { color: diff.inlineAddedText, backgroundColor: diff.inlineAddedBg },
    inlineRemoved: { color: diff.inlineRemovedText, backgroundColor: diff.inlineRemovedBg },
    leadingDot: { color: diff.leadingSpaceDot },
  };
});
