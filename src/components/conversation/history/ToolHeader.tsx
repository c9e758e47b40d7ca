/** The navigation header of a screen that shows a single tool call. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { knownToolTitle } from '@/components/tools/knownTools';
import { toolCardPresentation } from '@/components/tools/toolCardPresentation';
import { Icon } from '@/components/ui/icons/Icon';
import { LineEnd } from '@/components/ui/LineEnd';
import { Text } from '@/components/ui/Text';
import type { Metadata } from '@/sync/session/sessionMetadata';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';

/**
 * Each part has its own fallback, since there may be no presentation for a tool. The title goes
 * from the known title to the raw name to "unknown", and `||` makes an empty string fall through
 * as well. A subtitle takes precedence over the status. A tool with no presentation, title or name
 * thus shows the construction icon and "unknown", with no second line.
 */
export function ToolHeader({ tool, metadata }: { tool: ToolCall; metadata: Metadata | null }) {
  const { tint } = useUnistyles().theme.colors.header;
  const shown = toolCardPresentation({ tool, metadata });
  return (
    <View style={styles.words}>
      <View style={styles.line}>
        {shown?.icon?.(18, tint) ?? <Icon name="construct-outline" size={18} color={tint} />}
        <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
          {revealHidden(knownToolTitle({ tool, metadata }) || tool.name || 'unknown')}
        </Text>
      </View>
      {shown?.subtitle ? (
        <Text numberOfLines={1} style={styles.subtitle}>
          {shown.subtitle}
        </Text>
      ) : (
        // The path of the file that the call works on: its name is at the end.
        !!shown?.status && <LineEnd style={styles.subtitle}>{shown.status}</LineEnd>
      )}
    </View>
  );
}

/** Shows how the call ended, and nothing while it runs. */
export function ToolStatusIndicator({ tool: { state } }: { tool: ToolCall }) {
  // In any state other than these two the box stays empty, but it is still drawn.
  const { success, warningCritical } = useUnistyles().theme.colors;
  return (
    <View style={styles.status}>
      {state === 'completed' && <Icon name="checkmark-circle" size={22} color={success} />}
      {state === 'error' && <Icon name="close-circle" size={22} color={warningCritical} />}
    </View>
  );
}

/**
 * `words` may shrink below the width of its content, so a long title is cut off instead of pushing
 * the header wider. `status` is as wide as its 22-point icons, which keeps the layout still when a
 * running call ends and its icon appears.
 */
const styles = StyleSheet.create((theme) => ({
  words: { flexShrink: 1, minWidth: 0 },
  line: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], maxWidth: '100%' },
  title: { ...ui.type.body, ...semiBoldText(), flexShrink: 1, color: theme.colors.header.tint },
  subtitle: { ...ui.type.caption, color: theme.colors.textSecondary },
  status: { width: 22, alignItems: 'center' },
}));
