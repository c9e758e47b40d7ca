/** One row of a grouped list. Lists of hundreds draw them all at once, so a row is few and plain views. */
import { memo, type ReactNode } from 'react';
import { Pressable, type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ActivityIndicator } from './ActivityIndicator';
import { chosenState } from './chosenState';
import { ControlLabel } from './controlLabel';
import { Icon } from './icons/Icon';
import { Text } from './Text';
import { useItemCopy } from './useItemCopy';

/** Only browsers tell of the pointer, and not of a finger, which would leave its mark behind. */
type RowState = { pressed: boolean; hovered?: boolean };

const CHEVRON_GAP = { marginLeft: ui.space[1] };

export type ItemProps = {
  title: string;
  /** 0 and less set no limit, as for the subtitle. */
  titleLines?: number;
  titleStyle?: StyleProp<TextStyle>;
  /** A short text at the end of the title's line, which leaves the subtitle the whole width. */
  titleEnd?: string;
  subtitle?: string;
  subtitleLines?: number;
  subtitleStyle?: StyleProp<TextStyle>;
  /** A short value at the end of the row. Gives way to a `rightElement`. */
  detail?: string;
  detailStyle?: StyleProp<TextStyle>;
  icon?: ReactNode;
  /** Stands in the icon's place. */
  leftElement?: ReactNode;
  leftElementSize?: number;
  rightElement?: ReactNode;
  chevronBesideRightElement?: boolean;
  /** Rows that can't be pressed have no chevron in any case. */
  showChevron?: boolean;
  /** For a row that unfolds what lies below it. */
  expanded?: boolean;
  badge?: string;
  loading?: boolean;
  disabled?: boolean;
  /** Has a red bin where it is given no icon of its own. */
  destructive?: boolean;
  muted?: boolean;
  selected?: boolean;
  onPress?: () => void;
  onLongPress?: () => void;
  /** Holding the row copies this text, or with `true` what the row says. Not beside `onPress`. */
  copy?: string | boolean;
  /** Set by the group. Rows of this kind are set apart by their padding alone. */
  showDivider?: boolean;
  dividerInset?: number;
  style?: StyleProp<ViewStyle>;
  pressableStyle?: StyleProp<ViewStyle>;
  testID?: string;
};

export const Item = memo(function Item({
  title,
  titleLines,
  titleStyle,
  titleEnd,
  subtitle,
  subtitleLines,
  subtitleStyle,
  detail,
  detailStyle,
  icon,
  leftElement,
  leftElementSize = ui.control.compact,
  rightElement,
  chevronBesideRightElement = false,
  showChevron = true,
  expanded,
  badge,
  loading = false,
  disabled = false,
  destructive = false,
  muted = false,
  selected,
  onPress,
  onLongPress,
  copy,
  style,
  pressableStyle,
  testID,
}: ItemProps) {
  const { theme } = useUnistyles();
  const holdToCopy = useItemCopy(onPress ? undefined : copy, { title, subtitle, detail });
  const pressable = !!(onPress || onLongPress || copy);
  const chevron = pressable && showChevron && (!rightElement || chevronBesideRightElement);
  const beforeChevron = chevron && styles.beforeChevron;

  const start =
    leftElement ||
    icon ||
    (destructive && <Icon name="trash-outline" size={ui.space[6]} color={theme.colors.textDestructive} />);

  const titleText = (
    <Text
      numberOfLines={lineLimit(titleLines)}
      style={[styles.title, muted && styles.muted, !!titleEnd && styles.besideEnd, titleStyle]}
    >
      {title}
    </Text>
  );
  const content = (
    <>
      {start && (
        <View style={[styles.left, { width: leftElementSize, height: leftElementSize }]}>{start}</View>
      )}
      <View style={styles.center}>
        {titleEnd ? (
          <View style={styles.titleLine}>
            {titleText}
            <Text style={styles.titleEnd}>{titleEnd}</Text>
          </View>
        ) : (
          titleText
        )}
        {!!subtitle && (
          <Text numberOfLines={lineLimit(subtitleLines)} style={[styles.subtitle, subtitleStyle]}>
            {subtitle}
          </Text>
        )}
      </View>
      {!!detail && !rightElement && (
        <Text
          numberOfLines={1}
          style={[styles.detail, (chevron || loading) && styles.beforeChevron, detailStyle]}
        >
          {detail}
        </Text>
      )}
      {loading && <ActivityIndicator size="small" color={theme.colors.textSecondary} style={beforeChevron} />}
      {rightElement && <ControlLabel value={title}>{rightElement}</ControlLabel>}
      {!!badge && (
        <View style={styles.badge} accessibilityLabel={badge} testID={testID && `${testID}-badge`}>
          <Text numberOfLines={1} style={styles.badgeText}>
            {badge}
          </Text>
        </View>
      )}
      {chevron && (
        <Icon
          name={expanded === undefined ? 'chevron-forward' : expanded ? 'chevron-up' : 'chevron-down'}
          size={24}
          color={theme.colors.groupped.chevron}
          style={CHEVRON_GAP}
        />
      )}
    </>
  );

  if (!pressable) {
    return (
      <View style={[styles.row, disabled && styles.disabled, style, pressableStyle]} testID={testID}>
        {content}
      </View>
    );
  }
  return (
    <Pressable
      {...holdToCopy}
      accessibilityRole="button"
      aria-busy={loading}
      aria-expanded={expanded}
      {...chosenState(selected)}
      android_ripple={{ color: theme.colors.surfaceRipple, foreground: true }}
      disabled={disabled || loading}
      onPress={onPress}
      onLongPress={onLongPress}
      style={({ hovered }: RowState) => [
        styles.row,
        styles.pressable,
        hovered && styles.hovered,
        disabled && styles.disabled,
        style,
        pressableStyle,
      ]}
      testID={testID}
    >
      {content}
    </Pressable>
  );
});

function lineLimit(lines = 0): number | undefined {
  return lines > 0 ? lines : undefined;
}

const styles = StyleSheet.create((theme) => ({
  pressable: {
    _web: {
      // Inside the row, for the card clips what reaches beyond it.
      '_focus-visible': {
        outlineStyle: 'solid',
        outlineWidth: 2,
        outlineOffset: -2,
        outlineColor: theme.colors.overlay.focusRing,
        borderRadius: ui.radius.card,
      },
    },
  },
  hovered: { backgroundColor: theme.colors.surfaceRipple },
  disabled: { opacity: 0.5 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 56,
    padding: ui.space[4],
  },
  left: { alignItems: 'center', justifyContent: 'center', marginRight: ui.space[3] },
  center: { flex: 1, justifyContent: 'center', marginRight: ui.space[2] },
  title: { ...ui.type.body, letterSpacing: 0.15, color: theme.colors.text },
  muted: { color: theme.colors.textSecondary },
  titleLine: { flexDirection: 'row', alignItems: 'baseline', gap: ui.space[2] },
  besideEnd: { flex: 1 },
  titleEnd: { ...ui.type.caption, color: theme.colors.textSecondary },
  subtitle: { ...ui.type.bodySmall, letterSpacing: 0.1, color: theme.colors.textSecondary },
  detail: {
    ...ui.type.heading,
    // A long value gives way before it crowds out the title.
    flexShrink: 1,
    maxWidth: '50%',
    letterSpacing: -0.41,
    color: theme.colors.textSecondary,
  },
  beforeChevron: { marginRight: 6 },
  badge: {
    alignItems: 'center',
    justifyContent: 'center',
    minWidth: ui.space[5],
    minHeight: ui.space[5],
    marginLeft: ui.space[2],
    paddingHorizontal: 6,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.status.error,
  },
  badgeText: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.status.onError },
}));
