import { useMemo } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { VirtualList } from '@/components/ui/VirtualList';
import { ui } from '@/theme/sizeTokens';
import { semiBoldMono, Typography } from '@/theme/typography';

type DiffRow = { key: string; look: 'added' | 'removed' | 'hunk' | 'file' | 'context'; text: string };

const LOOKS: readonly [start: string, look: DiffRow['look']][] = [
  ['+++', 'file'],
  ['---', 'file'],
  ['+', 'added'],
  ['-', 'removed'],
  ['@@', 'hunk'],
];

/** A longer line becomes several rows: no platform can lay out the endless lines of generated files. */
const ROW_PIECES = /.{1,2000}/gsu;

/** The output of `git diff` for one file. It fills its parent. */
export function DiffDisplay({ diffContent }: { diffContent: string }) {
  // Cutting a long diff into rows at every render would be slow.
  const rows = useMemo(() => diffRows(diffContent), [diffContent]);
  return (
    <VirtualList
      rows={rows}
      keyOf={({ key }) => key}
      renderRow={({ look, text }) => <Text style={[styles.row, styles[look]]}>{text}</Text>}
      estimatedRowHeight={ui.type.caption.lineHeight}
      testID="file-diff"
    />
  );
}

function diffRows(diff: string): DiffRow[] {
  return diff
    .replace(/\n$/, '')
    .split('\n')
    .flatMap((line) => {
      const look = LOOKS.find(([start]) => line.startsWith(start))?.[1] ?? 'context';
      return (line.match(ROW_PIECES) ?? [' ']).map((text) => ({ look, text }));
    })
    .map((row, index) => ({ ...row, key: String(index) }));
}

const styles = StyleSheet.create((theme) => {
  const { diff, text } = theme.colors;
  const changed = { borderLeftWidth: 3, paddingLeft: ui.space[3] - 3 };
  return {
    row: { ...ui.type.label, ...Typography.mono(), paddingHorizontal: ui.space[3] },
    added: {
      ...changed,
      color: diff.addedText,
      backgroundColor: diff.addedBg,
      borderLeftColor: diff.addedBorder,
    },
    removed: {
      ...changed,
      color: diff.removedText,
      backgroundColor: diff.removedBg,
      borderLeftColor: diff.removedBorder,
    },
    hunk: { ...semiBoldMono(), color: diff.hunkHeaderText, backgroundColor: diff.hunkHeaderBg },
    file: { ...semiBoldMono(), color: text },
    context: { color: diff.contextText },
  };
});
