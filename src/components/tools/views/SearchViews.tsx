/** The searches of an agent: what it looks for, and what it has found. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { type TextKey, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { ToolSectionView } from '../ToolPieces';
import { inputOf } from '../toolRule';
import { toolValueText } from '../toolText';
import type { ToolViewProps } from '../toolViewTypes';
import { IconLine } from './IconLine';
import { compactValue, countFilledLines, SEARCH_PREVIEW_CHARS } from './searchText';
import { TextPreview } from './TextPreview';

const CHIPS = [
  ['pattern', 'tools.searchPatternLabel'],
  ['path', 'tools.searchPathLabel'],
  ['glob', 'tools.searchGlobLabel'],
  ['type', 'tools.searchTypeLabel'],
  ['output_mode', 'tools.searchModeLabel'],
] as const satisfies [string, TextKey][];

const NOTHING_FOUND: ReadonlySet<string> = new Set(['No matches found', 'No files found']);

export function GrepView({ tool }: ToolViewProps) {
  const pattern = compactValue(inputOf(tool).pattern);
  return (
    <Search
      tool={tool}
      underWay={pattern ? t('tools.searchingPattern', { pattern }) : t('tools.searching')}
    />
  );
}

export function GlobView({ tool }: ToolViewProps) {
  const pattern = compactValue(inputOf(tool).pattern);
  return (
    <Search
      tool={tool}
      underWay={pattern ? t('tools.findingPattern', { pattern }) : t('tools.findingFiles')}
    />
  );
}

/** A failed call shows its error in the card. */
function Search({ tool, underWay }: { tool: ToolCall; underWay: string }) {
  if (tool.state === 'error') return null;
  return (
    <ToolSectionView>
      <View style={styles.search}>
        {tool.state === 'running' && (
          <Text numberOfLines={1} style={styles.underWay}>
            {underWay.slice(0, LINE_MAX_CHARS)}
          </Text>
        )}
        <SearchParams tool={tool} />
        {tool.state === 'completed' && <SearchOutput result={tool.result} />}
      </View>
    </ToolSectionView>
  );
}

function SearchParams({ tool }: { tool: ToolCall }) {
  const input = inputOf(tool);
  const chips = CHIPS.flatMap(([field, label]) => {
    const value = compactValue(input[field]);
    return value === null ? [] : [{ label, value }];
  });
  if (chips.length === 0) return null;
  return (
    <View style={styles.chips}>
      {chips.map(({ label, value }) => (
        <View key={label} style={styles.chip}>
          <Text style={styles.chipLabel}>{t(label)}</Text>
          <Text numberOfLines={1} style={styles.chipValue}>
            {value.slice(0, LINE_MAX_CHARS)}
          </Text>
        </View>
      ))}
    </View>
  );
}

function SearchOutput({ result }: { result: unknown }) {
  const text = toolValueText(result ?? '').trim();
  if (!text) return null;
  if (NOTHING_FOUND.has(text)) return <IconLine icon="search-outline" text={text} />;
  return (
    <>
      <IconLine
        icon="octicon-file-directory"
        text={t('tools.lineCount', { count: countFilledLines(text) })}
      />
      <TextPreview text={text} previewChars={SEARCH_PREVIEW_CHARS} />
    </>
  );
}

const CHIP_VALUE_MAX_WIDTH = 260;
/** More characters than fit on a line. Longer texts would take long to measure. */
const LINE_MAX_CHARS = 200;
/** Chips are set a little smaller than the text around them. */
const chipText = { fontSize: ui.type.caption.fontSize * 0.92, lineHeight: 16 };

const styles = StyleSheet.create((theme) => ({
  search: { gap: ui.space[2] },
  underWay: { ...ui.type.label, color: theme.colors.textSecondary },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    maxWidth: '100%',
    paddingHorizontal: ui.space[2],
    paddingVertical: 2,
    borderRadius: ui.radius.pill,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panelLow,
  },
  chipLabel: { ...chipText, ...semiBoldText(), color: theme.colors.textSecondary },
  chipValue: {
    ...chipText,
    ...Typography.mono(),
    flexShrink: 1,
    maxWidth: CHIP_VALUE_MAX_WIDTH,
    color: theme.colors.text,
  },
}));
