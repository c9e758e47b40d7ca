/** The rows of a catalogue: in one card, and in cards of their own, two to a line, where there is room. */
import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useGrowingCount } from '@/hooks/useGrowingCount';
import { ui } from '@/theme/sizeTokens';
import { useContentWidth } from './layout/contentWidth';
import { Surface } from './Surface';

/** Below this width of the screen, in points, half a line would cut the names off. */
const TWO_TO_A_LINE_MIN_WIDTH = 720;
const ROWS_AT_ONCE = 30;

export function CatalogueGrid({ children }: { children: ReactNode }) {
  const { width } = useContentWidth();
  const rows = Children.toArray(children);
  const shown = rows.slice(0, useGrowingCount(rows.length, ROWS_AT_ONCE));
  if (width < TWO_TO_A_LINE_MIN_WIDTH) {
    return (
      <Surface tone="grouped" padding={0}>
        {shown}
      </Surface>
    );
  }
  return (
    <View style={styles.grid}>
      {Children.map(shown, (row) => (
        <Surface tone="grouped" padding={0} style={styles.half}>
          {row}
        </Surface>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  // All cards of a line are as high as its highest.
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: ui.space[3] },
  half: { width: '48.5%', justifyContent: 'center' },
});
