/** A table that is sorted by pressing a column's header. */
import { memo } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { RNText, Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import {
  formatTableCell,
  nextTableSort,
  sortTableRows,
  type TableColumn,
  type TableSort,
  tableColumnWidth,
} from '../inline/uiTableData';
import { handedState } from './handedState';
import { useDrawnEntries } from './useDrawnEntries';

export type TableRow = { cells: readonly unknown[] };

type DataTableProps = {
  /** Identifies the table, whichever view renders it. */
  place: string;
  columns: readonly TableColumn[];
  rows: readonly TableRow[];
  /** The available width. A wider table scrolls sideways. */
  width: number;
  /** `index` is the row's position on screen. */
  isHighlighted?: (row: TableRow, index: number) => boolean;
};

const useTableSort = handedState<TableSort>(null);

export function DataTable({ place, columns, rows, width, isHighlighted }: DataTableProps) {
  const [sort, setSort] = useTableSort(place);
  const columnWidth = tableColumnWidth(width - 2 * BORDER, columns.length);
  const rowsAtOnce = Math.max(1, Math.floor(CELLS_AT_ONCE / Math.max(1, columns.length)));
  const drawnRows = useDrawnEntries(sortTableRows(rows, sort), rowsAtOnce);
  const rightAligned = columns.map(({ alignRight }) => alignRight);
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false} style={styles.frame}>
      <View
        role="table"
        style={[
          styles.table,
          // Reserves the height of all rows, so that the content below doesn't move while they are added.
          { width: columnWidth * columns.length, minHeight: HEADER_HEIGHT + rows.length * ROW_HEIGHT },
        ]}
      >
        <View role="row" style={[styles.row, styles.header]}>
          {columns.map(({ label, alignRight }, index) => {
            const direction =
              sort?.column === index ? (sort.descending ? 'descending' : 'ascending') : 'none';
            return (
              <View key={index} role="columnheader" aria-sort={direction} style={{ width: columnWidth }}>
                <PlainPressable
                  onPress={() => setSort(nextTableSort(sort, index))}
                  feedback="fill"
                  style={styles.headerCell}
                >
                  <Text numberOfLines={2} style={[styles.headerLabel, alignRight && styles.right]}>
                    {label}
                    {ARROWS[direction]}
                  </Text>
                </PlainPressable>
              </View>
            );
          })}
        </View>
        {drawnRows.map((row, index) => (
          <Row
            key={index}
            cells={row.cells}
            rightAligned={rightAligned}
            columnWidth={columnWidth}
            highlighted={!!isHighlighted?.(row, index)}
          />
        ))}
      </View>
    </ScrollView>
  );
}

const CELLS_AT_ONCE = 200;
const BORDER = StyleSheet.hairlineWidth;
/** The height of a header whose labels take one line. */
const HEADER_HEIGHT = ui.type.caption.lineHeight + 2 * ui.space[2];
const ROW_HEIGHT = ui.type.label.lineHeight + 2 * ui.space[2] + BORDER;
const ARROWS = { ascending: ' ↑', descending: ' ↓', none: '' };

type RowProps = TableRow & { rightAligned: readonly boolean[]; columnWidth: number; highlighted: boolean };

/** Memoised because all row objects are new when one of them changes, and most look the same. */
const Row = memo(function Row({ cells, rightAligned, columnWidth, highlighted }: RowProps) {
  return (
    <View role="row" style={[styles.row, highlighted && styles.highlighted]}>
      {rightAligned.map((alignRight, index) => (
        // A plain text, since there may be thousands, and the shared one does more work.
        <RNText
          key={index}
          role="cell"
          selectable
          style={[
            alignRight || typeof cells[index] === 'number' ? styles.rightCell : styles.leftCell,
            { width: columnWidth },
          ]}
        >
          {formatTableCell(cells[index])}
        </RNText>
      ))}
    </View>
  );
}, looksAsBefore);

function looksAsBefore(before: RowProps, after: RowProps): boolean {
  return (
    before.columnWidth === after.columnWidth &&
    before.highlighted === after.highlighted &&
    sameItems(before.rightAligned, after.rightAligned) &&
    sameItems(before.cells, after.cells)
  );
}

function sameItems(before: readonly unknown[], after: readonly unknown[]): boolean {
  return before.length === after.length && before.every((item, index) => Object.is(item, after[index]));
}

const PADDING = { paddingHorizontal: ui.space[2], paddingVertical: ui.space[2] };

const styles = StyleSheet.create((theme) => ({
  frame: {
    flexGrow: 0,
    borderRadius: ui.space[2],
    borderWidth: BORDER,
    borderColor: theme.colors.overlay.glassBorder,
  },
  // Browsers lay out hundreds of block elements much faster than flex items.
  table: { _web: { display: 'block' } },
  row: {
    flexDirection: 'row',
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.overlay.glassBorder,
  },
  header: { borderTopWidth: 0, backgroundColor: theme.colors.chat.panelLow },
  highlighted: { backgroundColor: theme.colors.accent.subtle },
  headerCell: PADDING,
  headerLabel: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.text },
  right: { textAlign: 'right' },
  leftCell: { ...PADDING, ...ui.type.label, ...Typography.default(), color: theme.colors.text },
  rightCell: {
    ...PADDING,
    ...ui.type.label,
    ...Typography.default(),
    color: theme.colors.text,
    textAlign: 'right',
    fontVariant: ['tabular-nums'],
  },
}));
