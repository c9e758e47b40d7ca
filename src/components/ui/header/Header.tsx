/** The bar at the top of a screen. */
import type { ReactNode } from 'react';
import { type ColorValue, type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useHeaderHeight } from '@/hooks/useDeviceClass';
import { dragRegionProps } from '@/platform/desktopWindow';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { hitArea } from '../hitArea';
import { Icon } from '../icons/Icon';
import { headerColumnStyle } from '../layout/ContentColumn';
import { PlainPressable } from '../PlainPressable';
import { Text } from '../Text';
import { isFramelessTopBar } from '../window/hostWindow';
import { useWindowControlInsets } from '../window/windowControlInsets';

/**
 * The back icon is 24 wide, so 15 more on each side gives 54. `hitSlop` and `hitArea` both take
 * this value, which keeps the areas for finger and mouse equal.
 */
const BACK_SLOP = 15;

export type HeaderProps = {
  title?: ReactNode;
  subtitle?: string;
  /**
   * Called during each render of the header. If it is absent or returns nothing, its empty slot
   * still stays in the row.
   */
  headerLeft?: () => ReactNode;
  headerRight?: () => ReactNode;
  headerStyle?: StyleProp<ViewStyle>;
  headerSubtitleStyle?: StyleProp<TextStyle>;
  /**
   * An explicit undefined, as the stack passes for an unset option, also counts as true.
   */
  headerShadowVisible?: boolean;
  /**
   * Clears only the background. The shadow stays unless `headerShadowVisible` is false too.
   */
  headerTransparent?: boolean;
  safeAreaEnabled?: boolean;
  /** Whether the bar spans the whole window, even if the content column doesn't. */
  fullWindow?: boolean;
};

/**
 * The outer view holds background, shadow and insets, and the row inside has the header's height.
 * The top inset thus adds to that height instead of squeezing the row.
 */
export function Header({
  title,
  subtitle,
  headerLeft,
  headerRight,
  headerStyle,
  headerSubtitleStyle,
  headerShadowVisible = true,
  headerTransparent = false,
  safeAreaEnabled = true,
  fullWindow = false,
}: HeaderProps) {
  const { shadow } = useUnistyles().theme.colors;
  const { top } = useSafeAreaInsets();
  const height = useHeaderHeight();
  // Only a bar across the whole window is declared to touch both window edges. Otherwise neither
  // flag is set.
  const controls = useWindowControlInsets(fullWindow ? { atWindowLeft: true, atWindowRight: true } : {});
  // Later styles win: `paddingTop` replaces one from `controls`, `transparent` replaces the bar's
  // background, and `headerStyle` can override everything before it. Spreading the false of a
  // window that isn't frameless adds no props to the centre.
  return (
    <View
      style={[
        styles.bar,
        controls,
        { paddingTop: safeAreaEnabled ? top : 0 },
        headerTransparent && styles.transparent,
        headerShadowVisible && [styles.shadow, { shadowColor: shadow.color, shadowOpacity: shadow.opacity }],
        headerStyle,
      ]}
    >
      <View style={[headerColumnStyle(), styles.row, { height }]}>
        <View style={styles.left}>{headerLeft?.()}</View>
        <View style={styles.center} {...(isFramelessTopBar() && dragRegionProps())}>
          {title}
          {!!subtitle && (
            <Text numberOfLines={1} style={[styles.subtitle, headerSubtitleStyle]}>
              {subtitle}
            </Text>
          )}
        </View>
        <View style={styles.right}>{headerRight?.()}</View>
      </View>
    </View>
  );
}

/**
 * Leaves the destination to `onPress`, so the caller decides between going back and a fallback.
 */
export function DefaultBackButton({
  label,
  tintColor,
  onPress,
}: {
  /** Label for screen readers, if the visible one is not "Back". */
  label?: string;
  tintColor?: ColorValue;
  onPress: () => void;
}) {
  const { header } = useUnistyles().theme.colors;
  return (
    <PlainPressable
      accessibilityLabel={label ?? t('common.back')}
      hitSlop={BACK_SLOP}
      onPress={onPress}
      style={styles.back}
      testID="nav-header-back"
    >
      <Icon name="arrow-back" size={24} color={tintColor ?? header.tint} />
    </PlainPressable>
  );
}

/**
 * The centre takes the width that the sides leave, and stretches to the row's full height, so its
 * drag region has no gaps above or below the title. `flexShrink` lets a long subtitle be cut off
 * rather than push past the centre.
 */
const styles = StyleSheet.create((theme) => ({
  bar: { zIndex: 100, backgroundColor: theme.colors.header.background },
  transparent: { backgroundColor: 'transparent' },
  shadow: {
    shadowOffset: { width: 0, height: 1 },
    shadowRadius: 3,
    elevation: 4,
    _web: { boxShadow: '0 1px 3px rgba(0, 0, 0, 0.15)' },
  },
  row: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: ui.space[4] },
  // Lies above the title, which would otherwise take presses beside the back button.
  left: { alignItems: 'flex-start', zIndex: 1 },
  right: { alignItems: 'flex-end' },
  center: {
    flex: 1,
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
  },
  back: { borderRadius: ui.radius.pill, ...hitArea(BACK_SLOP) },
  subtitle: {
    ...ui.type.label,
    flexShrink: 1,
    marginTop: ui.space[1],
    textAlign: 'left',
    color: theme.colors.header.tint,
  },
}));
