import { useMemo } from 'react';
import { Platform, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { CodeRuns } from '@/components/markdown/CodeBlock';
import { syntaxGrammars, TOKENIZED_MAX_CHARS } from '@/components/markdown/highlightCode';
import { Text } from '@/components/ui/Text';
import { VirtualList } from '@/components/ui/VirtualList';
import { useLazyModule } from '@/hooks/useLazyModule';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { type SyntaxRow, syntaxRows } from './syntaxRows';

const ESTIMATED_ROW_HEIGHT = 1000;

/** Shows the text of a file of any length, with syntax colours if its language is known. It fills its parent. */
export function FileSourceViewport({ text, language }: { text: string; language?: string }) {
  const grammars = useLazyModule(syntaxGrammars, !!language && text.length <= TOKENIZED_MAX_CHARS);
  // Cutting a long text into rows at every render would be slow. Loaded grammars change the result.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  const rows = useMemo(
    () => syntaxRows(text, language).map((runs, index) => ({ key: String(index), runs })),
    [text, language, grammars],
  );
  return (
    <VirtualList
      rows={rows}
      keyOf={({ key }) => key}
      renderRow={renderRow}
      estimatedRowHeight={ESTIMATED_ROW_HEIGHT}
      header={<View style={styles.end} />}
      footer={<View style={styles.end} />}
      style={styles.list}
      testID="file-source-viewport"
    />
  );
}

function renderRow({ runs }: { runs: SyntaxRow }) {
  return (
    <Text selectable style={styles.text}>
      <CodeRuns runs={Platform.OS === 'web' ? runs : withoutLastLineEnd(runs)} />
    </Text>
  );
}

/** Phones draw an empty line after the last line break, and browsers don't. */
function withoutLastLineEnd(runs: SyntaxRow): SyntaxRow {
  const last = runs.at(-1);
  if (!last?.text.endsWith('\n')) return runs;
  return [...runs.slice(0, -1), { ...last, text: last.text.slice(0, -1) }];
}

const styles = StyleSheet.create((theme) => ({
  list: { backgroundColor: theme.colors.surface },
  end: { height: ui.space[3] },
  text: {
    ...ui.type.bodySmall,
    fontSize: 13,
    ...Typography.mono(),
    paddingHorizontal: ui.space[4],
    color: theme.colors.text,
  },
}));
