/** The blocks of a long document, of which only those near the viewport are mounted. */
import type { ReactElement } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { VirtualList } from '@/components/ui/VirtualList';
import { ui } from '@/theme/sizeTokens';

const ESTIMATED_BLOCK_HEIGHT = 64;

export function MarkdownWindow({ height, blocks }: { height: number; blocks: readonly ReactElement[] }) {
  return (
    <View style={{ height }}>
      <VirtualList
        rows={blocks.map((view, index) => ({ key: String(index), view }))}
        keyOf={({ key }) => key}
        renderRow={({ view }) => <View style={styles.row}>{view}</View>}
        estimatedRowHeight={ESTIMATED_BLOCK_HEIGHT}
        header={<View style={styles.end} />}
        footer={<View style={styles.end} />}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: ui.space[3] },
  // Adds to the margin of the first and the last block.
  end: { height: ui.space[1] },
});
