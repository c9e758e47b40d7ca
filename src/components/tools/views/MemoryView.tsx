/** The notes that an agent keeps across conversations: what it saved, looked for, read and listed. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { TextButton } from '@/components/ui/TextButton';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { semiBoldMono, semiBoldText, Typography } from '@/theme/typography';
import { ToolSectionView } from '../ToolPieces';
import { inputOf, textIn } from '../toolRule';
import { toolValueText } from '../toolText';
import type { ToolViewProps } from '../toolViewTypes';
import { useUnfolded } from '../useUnfolded';
import { IconLine } from './IconLine';
import {
  cleanMemoryPath,
  memoryScope,
  NO_MEMORIES,
  NO_MEMORY_FILES,
  parseMemoryList,
  parseRecallResults,
  type Recalled,
} from './memoryResults';

const DEFAULT_FILE = 'knowledge/general.md';
/** More characters than twenty lines can show. A text of megabytes would take long to measure. */
const TEXT_MAX_CHARS = 5000;
const ROWS_AT_ONCE = 100;

export function MemoryView({ tool }: ToolViewProps) {
  const { action } = inputOf(tool);
  const text = toolValueText(tool.result ?? '');
  if (action === 'save') return <Saved tool={tool} />;
  if (action === 'recall') return <Recall tool={tool} text={text} />;
  if (action === 'read') return <ReadFile tool={tool} text={text} />;
  if (action === 'list' && tool.state === 'completed' && text) return <FileList text={text} />;
  return null;
}

function Memory({ children }: { children: ReactNode }) {
  return (
    <ToolSectionView>
      <View style={styles.column}>{children}</View>
    </ToolSectionView>
  );
}

function Saved({ tool }: { tool: ToolCall }) {
  const { colors } = useUnistyles().theme;
  const { file_path, scope } = inputOf(tool);
  const isGlobal = !!textIn(scope) && scope !== 'private';
  return (
    <Memory>
      <IconLine
        icon="checkmark-circle"
        text={t('tools.memorySaved')}
        color={colors.success}
        textStyle={semiBoldText()}
        trailing={<ScopeBadge path={isGlobal ? '[global]' : '[private]'} />}
      />
      <Text style={styles.path}>{textIn(file_path) ?? DEFAULT_FILE}</Text>
    </Memory>
  );
}

function Recall({ tool, text }: { tool: ToolCall; text: string }) {
  const { colors } = useUnistyles().theme;
  const found = tool.state === 'running' || text === NO_MEMORIES ? [] : parseRecallResults(text);
  const { query } = inputOf(tool);
  return (
    <Memory>
      <IconLine
        icon="search-outline"
        text={textIn(query) ?? ''}
        color={colors.text}
        textStyle={semiBoldText()}
        trailing={
          found.length > 0 && (
            <View style={styles.count}>
              <Text style={styles.countText}>{found.length}</Text>
            </View>
          )
        }
      />
      {tool.state !== 'running' && (!text || text === NO_MEMORIES) && (
        <Text style={styles.none}>{t('tools.memoryNoMatches')}</Text>
      )}
      {tool.state !== 'running' && !!text && text !== NO_MEMORIES && found.length === 0 && (
        <RawText text={text} lines={20} />
      )}
      <Rows>
        {found.map((entry, index) => (
          <RecalledCard key={index} entry={entry} />
        ))}
      </Rows>
    </Memory>
  );
}

function RecalledCard({ entry: { path, score, content } }: { entry: Recalled }) {
  return (
    <View style={styles.card}>
      <View style={styles.file}>
        <ScopeBadge path={path} />
        <Text numberOfLines={1} style={[styles.path, styles.free]}>
          {cleanMemoryPath(path)}
        </Text>
        <ScoreBar score={score} />
      </View>
      {!!content && (
        <Text numberOfLines={4} style={styles.content}>
          {content.slice(0, TEXT_MAX_CHARS)}
        </Text>
      )}
    </View>
  );
}

function ReadFile({ tool, text }: { tool: ToolCall; text: string }) {
  const { file_path } = inputOf(tool);
  return (
    <Memory>
      <IconLine icon="document-text-outline" text={textIn(file_path) ?? ''} textStyle={styles.path} />
      {tool.state === 'completed' && !!text && <RawText text={text} lines={15} />}
    </Memory>
  );
}

function FileList({ text }: { text: string }) {
  const files = text === NO_MEMORY_FILES ? null : parseMemoryList(text);
  return (
    <Memory>
      {files ? (
        <Text style={styles.header}>{t('tools.memoryFileCount', { count: files.length })}</Text>
      ) : (
        <Text style={styles.none}>{t('tools.memoryNoFiles')}</Text>
      )}
      <Rows>
        {files?.map((path, index) => (
          <View key={index} style={styles.file}>
            <ScopeBadge path={path} />
            <Text numberOfLines={1} style={[styles.path, styles.free]}>
              {cleanMemoryPath(path)}
            </Text>
          </View>
        ))}
      </Rows>
    </Memory>
  );
}

/** Thousands of rows at once would block the page. */
function Rows({ children = [] }: { children?: ReactNode[] }) {
  const [times, setTimes] = useUnfolded('rows');
  const shown = ROWS_AT_ONCE * (1 + times);
  const hidden = children.length - shown;
  return (
    <>
      {children.slice(0, shown)}
      {hidden > 0 && (
        <TextButton
          label={t('i18nWobba.moreFiles', { count: hidden })}
          expanded={false}
          onPress={() => setTimes(times + 1)}
        />
      )}
    </>
  );
}

function RawText({ text, lines }: { text: string; lines: number }) {
  return (
    <Text selectable numberOfLines={lines} style={styles.raw}>
      {text.slice(0, TEXT_MAX_CHARS)}
    </Text>
  );
}

function ScopeBadge({ path }: { path: string }) {
  const { colors } = useUnistyles().theme;
  const { isPrivate, owner } = memoryScope(path);
  const color = isPrivate ? colors.text : colors.success;
  return (
    <View style={[styles.badge, isPrivate && styles.privateBadge]}>
      <Icon name={isPrivate ? 'person-outline' : 'globe-outline'} size={10} color={color} />
      <Text numberOfLines={1} style={[styles.badgeText, { color: inkOf(color, colors) }]}>
        {owner ?? (isPrivate ? t('tools.memoryPrivate') : t('tools.memoryGlobal'))}
      </Text>
    </View>
  );
}

function ScoreBar({ score }: { score: number }) {
  const { colors } = useUnistyles().theme;
  const color = score >= 0.7 ? colors.success : score >= 0.4 ? colors.warningCritical : colors.textSecondary;
  const percent = Math.round(score * 100);
  return (
    <View style={styles.score}>
      <View style={styles.track}>
        <View style={[styles.filled, { width: `${Math.min(100, percent)}%`, backgroundColor: color }]} />
      </View>
      <Text style={[styles.percent, { color: inkOf(color, colors) }]}>{`${percent}%`}</Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  column: { gap: ui.space[2] },
  path: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
  free: { flex: 1, minWidth: 0 },
  none: { ...ui.type.label, ...Typography.default('italic'), color: theme.colors.textSecondary },
  header: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  file: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  card: {
    gap: 6,
    padding: ui.space[2],
    borderRadius: ui.space[2],
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
  },
  content: { ...ui.type.label, color: theme.colors.text },
  raw: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.text },
  count: {
    paddingHorizontal: 6,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.chat.panel,
  },
  countText: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.textSecondary },
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    maxWidth: '50%',
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.chat.panelLow,
  },
  privateBadge: { backgroundColor: theme.colors.chat.panel },
  badgeText: { fontSize: 11, lineHeight: 14, flexShrink: 1, ...semiBoldText() },
  score: { flexDirection: 'row', alignItems: 'center', gap: 6, minWidth: 60 },
  track: {
    flex: 1,
    minWidth: 32,
    height: 4,
    borderRadius: ui.radius.pill,
    overflow: 'hidden',
    backgroundColor: theme.colors.chat.panelLow,
  },
  filled: { height: '100%', borderRadius: ui.radius.pill },
  percent: { fontSize: 11, lineHeight: 14, ...semiBoldMono() },
}));
