/** The entries of a catalogue, each a `CatalogueRow`. */
import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useGrowingCount } from '@/hooks/useGrowingCount';
import { ui } from '@/theme/sizeTokens';
import { useContentWidth } from './layout/contentWidth';

const ROWS_AT_ONCE = 30;

/** Each entry has a card. There are two to a line, and one on compact widths. */
export function CatalogueGrid({ children }: { children: ReactNode }) {
  const { isCompact } = useContentWidth();
  return (
    <View style={styles.grid}>
      {Children.map(useGrowingRows(children), (row) => (
        <View style={[styles.card, styles.cell, !isCompact && styles.half]}>{row}</View>
      ))}
    </View>
  );
}

/** All entries share one card, one below the other. */
export function CatalogueList({ children }: { children: ReactNode }) {
  return <View style={styles.card}>{useGrowingRows(children)}</View>;
}

function useGrowingRows(children: ReactNode) {
  const rows = Children.toArray(children);
  return rows.slice(0, useGrowingCount(rows.length, ROWS_AT_ONCE));
}

const styles = StyleSheet.create((theme) => ({
  card: { borderRadius: ui.radius.card, backgroundColor: theme.colors.groupped.card },
  // All cards of a line are as high as the highest one.
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: ui.space[3] },
  cell: { width: '100%', justifyContent: 'center' },
  half: { width: '48.5%' },
}));
