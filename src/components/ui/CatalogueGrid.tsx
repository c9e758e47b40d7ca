/**
 * The rows of a catalogue. They share one card on a narrow screen, and have cards of their own, two to a
 * line, on a wide one.
 */
import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useGrowingCount } from '@/hooks/useGrowingCount';
import { ui } from '@/theme/sizeTokens';
import { useContentWidth } from './layout/contentWidth';

/** On a narrower screen, in points, two rows to a line would cut the names off. */
const TWO_TO_A_LINE_MIN_WIDTH = 720;
const ROWS_AT_ONCE = 30;

export function CatalogueGrid({ children }: { children: ReactNode }) {
  const { width } = useContentWidth();
  const rows = Children.toArray(children);
  const shown = rows.slice(0, useGrowingCount(rows.length, ROWS_AT_ONCE));
  const isWide = width >= TWO_TO_A_LINE_MIN_WIDTH;
  // The rows keep their place in the tree, and so their focus and open menus, when the width changes.
  return (
    <View style={isWide ? styles.grid : styles.card}>
      {Children.map(shown, (row) => (
        <View style={isWide && [styles.card, styles.half]}>{row}</View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { borderRadius: ui.radius.card, backgroundColor: theme.colors.groupped.card },
  // All cards of a line are as high as the highest one.
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: ui.space[3] },
  half: { width: '48.5%', justifyContent: 'center' },
}));
