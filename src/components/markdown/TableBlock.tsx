/** A table with columns of equal width, which scrolls sideways if the message is too narrow for it. */
import { memo, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useOptionalWobbaBubbleMaxWidth } from '@/components/ui/bubble/WobbaBubble';
import { layout } from '@/components/ui/layout/ContentColumn';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import { Text } from '@/components/ui/Text';
import { useGrowingPieces } from '@/hooks/useGrowingCount';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import type { MarkdownSpan } from './markdownModel';
import { parseMarkdownSpans } from './parseMarkdownSpans';
import { RenderSpans } from './RenderSpans';
import { SidewaysScroll } from './SidewaysScroll';

type TableBlockProps = {
  headers: readonly string[];
  rows: readonly (readonly string[])[];
  selectable: boolean;
};

const COLUMN_MIN_WIDTH = 96;
/** The width of the left and the right border of the whole table. */
const BORDERS = 2 * StyleSheet.hairlineWidth;
const BUBBLE_PADDING = 2 * ui.space[3];
/** A measurement that differs by less is ignored, since each new width causes another measurement. */
const WIDTH_TOLERANCE = 0.5;
const CELLS_AT_ONCE = 60;
/** A table with more columns renders only the visible ones and some on both sides, since cells take time. */
const COLUMNS_DRAWN_MAX = 30;
const COLUMNS_BESIDE = 10;
const EMPTY_CELL: MarkdownSpan = { styles: [], text: '\u00a0', url: null };

export function RenderTableBlock({ headers, rows, selectable }: TableBlockProps) {
  const { width: contentWidth } = useContentWidth();
  const bubbleWidth = useOptionalWobbaBubbleMaxWidth();
  const [measured, setMeasured] = useState<number | null>(null);
  /** The first visible column, rounded down to a multiple of `COLUMNS_BESIDE`, so that few scroll events render. */
  const [scrolledTo, setScrolledTo] = useState(0);
  const widest =
    bubbleWidth === null
      ? layout.maxWidth
      : Math.min(layout.maxWidth, Math.max(bubbleWidth - BUBBLE_PADDING, 0));
  const available = Math.min(measured ?? contentWidth, widest) - BORDERS;
  const columnWidth = Math.max(COLUMN_MIN_WIDTH, Math.floor(available / headers.length));
  const tableWidth = headers.length * columnWidth;
  const isWide = headers.length > COLUMNS_DRAWN_MAX;
  const first = isWide ? Math.max(scrolledTo - COLUMNS_BESIDE, 0) : 0;
  const inSight = Math.ceil(available / COLUMN_MIN_WIDTH);
  const end = isWide ? Math.min(scrolledTo + inSight + 2 * COLUMNS_BESIDE, headers.length) : headers.length;
  const cells = { columns: headers.length, first, end, columnWidth, selectable };
  const rowsAtOnce = Math.max(Math.floor(CELLS_AT_ONCE / Math.min(headers.length, COLUMNS_DRAWN_MAX)), 1);
  const pieces = useGrowingPieces(rows.length, rowsAtOnce);
  const followScroll = (offset: number) => {
    const steps = Math.floor(Math.max(offset, 0) / columnWidth / COLUMNS_BESIDE);
    setScrolledTo(steps * COLUMNS_BESIDE);
  };
  return (
    <View
      // Not as wide as the table: a bubble that has shrunk around it would never let it grow again.
      style={[styles.measured, { width: widest }]}
      onLayout={({ nativeEvent }) => {
        const { width } = nativeEvent.layout;
        setMeasured((current) =>
          width > 0 && Math.abs(width - (current ?? -1)) > WIDTH_TOLERANCE ? width : current,
        );
      }}
    >
      <View style={[styles.frame, { width: tableWidth + BORDERS }]}>
        <SidewaysScroll content={headers.join(' ')} onOffset={isWide ? followScroll : undefined} hasEdge>
          <View role="table" style={{ width: tableWidth }}>
            <View role="row" style={[styles.row, styles.header]}>
              <TableCells {...cells} texts={headers} isHeader />
            </View>
            {pieces.map((from) => (
              <TableRows key={from} {...cells} rows={rows} from={from} count={rowsAtOnce} />
            ))}
          </View>
        </SidewaysScroll>
      </View>
    </View>
  );
}

type CellsProps = {
  columns: number;
  /** The range of columns that are rendered. */
  first: number;
  end: number;
  columnWidth: number;
  selectable: boolean;
};

const TableRows = memo(function TableRows({
  rows,
  from,
  count,
  ...cells
}: CellsProps & { rows: TableBlockProps['rows']; from: number; count: number }) {
  return (
    <View>
      {rows.slice(from, from + count).map((texts, index) => (
        <View key={index} role="row" style={[styles.row, from + index === rows.length - 1 && styles.lastRow]}>
          <TableCells {...cells} texts={texts} />
        </View>
      ))}
    </View>
  );
});

/** Renders as many cells as there are headers, however many the row has. */
function TableCells({
  texts,
  columns,
  first,
  end,
  columnWidth,
  selectable,
  isHeader = false,
}: CellsProps & { texts: readonly string[]; isHeader?: boolean }) {
  return (
    <>
      {first > 0 && <View style={{ width: first * columnWidth }} />}
      {Array.from({ length: end - first }, (_, index) => first + index).map((column) => (
        <TableCell
          key={column}
          text={texts[column] ?? ''}
          isHeader={isHeader}
          isLast={column === columns - 1}
          width={columnWidth}
          selectable={selectable}
        />
      ))}
    </>
  );
}

type TableCellProps = {
  text: string;
  isHeader: boolean;
  isLast: boolean;
  width: number;
  selectable: boolean;
};

/** Memoised: while a table streams in, only the cell that grows renders. */
const TableCell = memo(function TableCell({ text, isHeader, isLast, width, selectable }: TableCellProps) {
  const style = isHeader ? styles.headerText : styles.text;
  return (
    <View
      role={isHeader ? 'columnheader' : 'cell'}
      style={[styles.cell, isLast && styles.lastCell, { width }]}
    >
      <Text testID="markdown-table-cell" selectable={selectable} style={style}>
        <RenderSpans spans={tableCellSpans(text, isHeader)} baseStyle={style} />
      </Text>
    </View>
  );
});

/** Never without a span, so that an empty row keeps its height. */
export function tableCellSpans(cell: string, headerCell: boolean): MarkdownSpan[] {
  const spans = cell ? parseMarkdownSpans(cell, headerCell) : [];
  return spans.length > 0 ? spans : [EMPTY_CELL];
}

const styles = StyleSheet.create((theme) => ({
  measured: { maxWidth: '100%' },
  frame: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    marginVertical: ui.space[2],
    overflow: 'hidden',
    borderRadius: ui.space[2],
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.surface,
  },
  row: {
    flexDirection: 'row',
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
  },
  lastRow: { borderBottomWidth: 0 },
  header: { backgroundColor: theme.colors.chat.panelLow },
  cell: {
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderRightWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
  },
  lastCell: { borderRightWidth: 0 },
  text: { ...ui.type.body, ...Typography.default(), color: theme.colors.text },
  headerText: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
}));
