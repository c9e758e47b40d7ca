/** One row of a grouped list. Lists draw hundreds of rows at once, so a row consists of few and plain views. */
import { memo, type ReactNode, useRef } from 'react';
import { Pressable, type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ActivityIndicator } from './ActivityIndicator';
import { chosenState } from './chosenState';
import { ControlLabel } from './controlLabel';
import { Icon } from './icons/Icon';
import { Text } from './Text';
import { useInactiveButton } from './useInactiveButton';
import { useItemCopy } from './useItemCopy';

/** Only browsers report `hovered`, and only for a mouse: after a touch, the row would stay highlighted. */
type RowState = { pressed: boolean; hovered?: boolean };

const CHEVRON_GAP = { marginLeft: ui.space[1] };

export type ItemProps = {
  title: string;
  /** 0 or less sets no limit, here and in `subtitleLines`. */
  titleLines?: number;
  titleStyle?: StyleProp<TextStyle>;
  /** A short text at the end of the title's line, which leaves the subtitle the whole width. */
  titleEnd?: string;
  subtitle?: string;
  subtitleLines?: number;
  subtitleStyle?: StyleProp<TextStyle>;
  /** A short value at the end of the row. It is left out beside a `rightElement`. */
  detail?: string;
  detailStyle?: StyleProp<TextStyle>;
  icon?: ReactNode;
  /** Replaces the icon. */
  leftElement?: ReactNode;
  leftElementSize?: number;
  rightElement?: ReactNode;
  chevronBesideRightElement?: boolean;
  /** Rows that can't be pressed have no chevron in any case. */
  showChevron?: boolean;
  /** Whether what lies below the row is unfolded. Leave it out for a row that unfolds nothing. */
  expanded?: boolean;
  badge?: string;
  loading?: boolean;
  disabled?: boolean;
  destructive?: boolean;
  muted?: boolean;
  selected?: boolean;
  onPress?: () => void;
  onLongPress?: () => void;
  /** The text that a long press copies; with `true`, what the row says. Ignored beside `onPress`. */
  copy?: string | boolean;
  /** `ItemGroup` sets this on each of its children. An `Item` draws no divider, but other kinds of rows may. */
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
  const row = useRef<View>(null);
  const inactive = disabled || loading;
  const disabledProp = useInactiveButton(row, inactive);
  const holdToCopy = useItemCopy(onPress ? undefined : copy, { title, subtitle, detail });
  const pressable = !!(onPress || onLongPress || copy);
  const chevron = pressable && showChevron && (!rightElement || chevronBesideRightElement);
  const beforeChevron = chevron && styles.beforeChevron;

  const start = leftElement || icon;

  const titleText = (
    <Text
      numberOfLines={lineLimit(titleLines)}
      style={[
        styles.title,
        muted && styles.muted,
        destructive && styles.destructive,
        !!titleEnd && styles.besideEnd,
        titleStyle,
      ]}
    >
      {title}
    </Text>
  );
  const content = (
    <>
      {start && (
        <View style={[styles.left, { width: leftElementSize, height: leftElementSize }]}>{start}</View>
      )}
      <View style={[styles.center, !!detail && styles.besideDetail]}>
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
      ref={row}
      {...(!inactive && holdToCopy)}
      accessibilityRole="button"
      aria-busy={loading}
      aria-expanded={expanded}
      {...chosenState(selected)}
      android_ripple={{ color: theme.colors.surfaceRipple, foreground: true }}
      disabled={disabledProp}
      tabIndex={disabled && !loading ? -1 : 0}
      onPress={inactive ? undefined : onPress}
      onLongPress={inactive ? undefined : onLongPress}
      style={({ hovered }: RowState) => [
        styles.row,
        styles.pressable,
        hovered && !inactive && styles.hovered,
        disabled && styles.disabled,
        inactive && styles.inactive,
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
      // The ring is drawn inside the row, since the card clips what reaches beyond it.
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
  inactive: { cursor: 'auto' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 56,
    padding: ui.space[4],
  },
  left: { alignItems: 'center', justifyContent: 'center', marginRight: ui.space[3] },
  center: { flex: 1, justifyContent: 'center', marginRight: ui.space[2] },
  // A long value gives way before it breaks the words of the title.
  besideDetail: { minWidth: 96 },
  title: { ...ui.type.body, letterSpacing: 0.15, color: theme.colors.text },
  muted: { color: theme.colors.textSecondary },
  destructive: { color: theme.colors.ink.textDestructive },
  titleLine: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: ui.space[2] },
  // An end that would leave the title less than this goes below it.
  besideEnd: { flexGrow: 1, flexShrink: 1, flexBasis: 160, minWidth: 0 },
  titleEnd: { ...ui.type.caption, color: theme.colors.textSecondary },
  subtitle: { ...ui.type.bodySmall, letterSpacing: 0.1, color: theme.colors.textSecondary },
  detail: {
    ...ui.type.heading,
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
    paddingHorizontal: ui.space[1],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.status.error,
  },
  badgeText: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.status.onError },
}));
