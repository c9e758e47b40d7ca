import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button, buttonTextInset } from '@/components/ui/Button';
import { hoverFill } from '@/components/ui/hoverFill';
import { Item } from '@/components/ui/Item';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';

export const ROW_ICON_SIZE = 36;

export type Tone = 'good' | 'quiet' | 'warning' | 'critical';

export type ActionRowProps = {
  title: string;
  subtitle?: string;
  subtitleTone?: Tone;
  /** `ROW_ICON_SIZE` points wide. */
  icon: ReactNode;
  /** What it says in place of an action. */
  state?: { text: string; tone: Tone; maxWidth?: number };
  action?: { label: string; run: () => void; testID: string };
  /** A spinner takes the place of both. */
  busy: boolean;
  onPress?: () => void;
  testID: string;
};

/** A row of a list of connectors, with at most one thing to do about it. */
export function ActionRow({
  title,
  subtitle,
  subtitleTone,
  icon,
  state,
  action,
  busy,
  onPress,
  testID,
}: ActionRowProps) {
  const { colors } = useUnistyles().theme;
  const offered = busy ? undefined : action;
  const end = busy ? (
    <ActivityIndicator size="small" color={colors.textSecondary} />
  ) : (
    state && (
      <Text numberOfLines={1} style={[styles.state, styles[state.tone], { maxWidth: state.maxWidth }]}>
        {state.text}
      </Text>
    )
  );
  return (
    <View style={styles.row}>
      <Item
        title={title}
        titleLines={1}
        subtitle={subtitle}
        subtitleLines={2}
        subtitleStyle={subtitleTone && styles[subtitleTone]}
        leftElement={icon}
        leftElementSize={ROW_ICON_SIZE}
        rightElement={offered ? undefined : end}
        showChevron={false}
        onPress={onPress}
        style={styles.words}
        pressableStyle={styles.clear}
        testID={testID}
      />
      {/* Beside the row: screen readers can't reach a button within another. */}
      {offered && (
        <View style={styles.action}>
          <Button
            label={offered.label}
            accessibilityLabel={`${offered.label}: ${title}`}
            size="compact"
            variant="ghost"
            textStyle={styles.actionLabel}
            onPress={offered.run}
            testID={offered.testID}
          />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  // Under the pointer it is one row, with its button.
  row: { flexDirection: 'row', alignItems: 'center', ...hoverFill(theme.colors.surfaceRipple) },
  clear: { backgroundColor: 'transparent' },
  words: { flex: 1, minWidth: 0 },
  // Its label ends where the states of the other rows do, and breaks where it would leave the name no room.
  action: { flexShrink: 0, maxWidth: '36%', marginRight: ui.space[4] - buttonTextInset('compact') },
  actionLabel: { textAlign: 'right', color: theme.colors.textLink },
  state: { ...ui.type.label },
  good: { color: theme.colors.success },
  quiet: { color: theme.colors.textSecondary },
  warning: { color: theme.colors.warning },
  critical: { color: theme.colors.warningCritical },
}));
