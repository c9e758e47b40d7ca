/** The last steps of a sub-agent. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { ToolSectionView } from '../ToolPieces';
import type { ToolViewProps } from '../toolViewTypes';
import { type TaskEntry, taskEntries } from './planReading';

/** More characters than six lines can show. A text of megabytes would take long to measure. */
const ENTRY_MAX_CHARS = 2000;

/**
 * Leaves the choice of steps to taskEntries, which flattens the calls of nested sub-agents into
 * one list and keeps the last eight entries. Here they are only drawn, in that order, and the
 * entry ids serve as keys. The line about hidden steps comes last, though the steps it counts are
 * the earliest ones.
 */
export function TaskView({ tool, metadata, messages }: ToolViewProps) {
  // A summary in the call's input takes one of the eight places. Of ten steps with a summary,
  // seven are shown, then the summary, and hiddenCount is 3.
  const { shown, hiddenCount } = taskEntries(tool, messages, metadata ?? null);
  // No hidden steps are lost here: if there is any step at all, the last one is in shown.
  if (shown.length === 0) return null;
  return (
    <ToolSectionView>
      <View style={styles.steps}>
        {shown.map((entry) =>
          entry.kind === 'tool' ? (
            <ToolStep key={entry.id} entry={entry} />
          ) : (
            <Text
              key={entry.id}
              numberOfLines={entry.isThinking ? 3 : 6}
              style={[styles.text, entry.isThinking && styles.thinking]}
            >
              {entry.text.slice(0, ENTRY_MAX_CHARS)}
            </Text>
          ),
        )}
        {hiddenCount > 0 && (
          <Text style={[styles.text, styles.thinking, styles.more]}>
            {t('tools.taskView.moreTools', { count: hiddenCount })}
          </Text>
        )}
      </View>
    </ToolSectionView>
  );
}

/**
 * A call that has neither completed nor failed, such as one still running, gets no icon.
 */
function ToolStep({ entry: { title, state } }: { entry: Extract<TaskEntry, { kind: 'tool' }> }) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.tool}>
      <Text numberOfLines={1} style={styles.toolTitle}>
        {title.slice(0, ENTRY_MAX_CHARS)}
      </Text>
      {state === 'completed' && <Icon name="checkmark-circle" size={16} color={colors.success} />}
      {state === 'error' && <Icon name="close-circle" size={16} color={colors.textDestructive} />}
    </View>
  );
}

/**
 * With flex 1 and minWidth 0 a long tool title shrinks to one line, so the icon beside it keeps
 * its place.
 */
const styles = StyleSheet.create((theme) => ({
  steps: { gap: ui.space[2] },
  text: { ...ui.type.bodySmall, color: theme.colors.text },
  thinking: { ...Typography.default('italic'), color: theme.colors.textSecondary },
  more: { opacity: 0.7 },
  tool: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  toolTitle: {
    ...ui.type.caption,
    ...Typography.mono('semiBold'),
    flex: 1,
    minWidth: 0,
    color: theme.colors.textSecondary,
  },
}));
