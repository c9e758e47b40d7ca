/** The bars at the top of a page: one goes back through the app, and one leaves a detail. */
import { router, useNavigation, useRoute } from 'expo-router';
import type { ReactNode } from 'react';
import { Pressable, type StyleProp, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { dragRegionProps } from '@/platform/desktopWindow';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { hitArea } from '../hitArea';
import { Icon } from '../icons/Icon';
import { Text } from '../Text';
import { isFramelessTopBar } from '../window/hostWindow';
import { useWindowControlInsets } from '../window/windowControlInsets';

const BACK_SLOP = 8;

export function PageTopBar({ left, right }: { left?: ReactNode; right?: ReactNode }) {
  const { top } = useSafeAreaInsets();
  const controls = useWindowControlInsets();
  const { fontScale } = useWindowDimensions();
  const { key } = useRoute();
  const navigation = useNavigation();
  // While another page lies over this one, `canGoBack` would be true of both.
  const isFirst = navigation.getState()?.routes[0]?.key === key;
  const canGoBack = !isFirst || navigation.getParent()?.canGoBack();
  const offersBack = !useIsTablet() && canGoBack;
  return (
    <View
      style={{
        paddingTop: top + ui.space[3],
        paddingLeft: ui.space[4] + controls.paddingLeft,
        paddingRight: ui.space[4] + controls.paddingRight,
        paddingBottom: ui.space[3],
      }}
    >
      <View style={[styles.row, { height: topBarHeight(fontScale) }]}>
        {offersBack && (
          <BackPill onPress={() => router.back()} style={styles.beforeLeft} testID="page-top-bar-back" />
        )}
        {left}
        <DragSpacer />
        {right}
      </View>
    </View>
  );
}

export type DetailBackBarProps = {
  title?: string;
  /** The page repeats its title in a heading of its own. */
  hasHeadingBelow?: boolean;
  onBack?: () => void;
  /** Names the page that the back button leads to. */
  backLabel?: string;
  right?: ReactNode;
  safeTop?: boolean;
  testID?: string;
};

export function DetailBackBar({
  title,
  hasHeadingBelow = false,
  onBack,
  backLabel,
  right,
  safeTop = true,
  testID,
}: DetailBackBarProps) {
  const { top } = useSafeAreaInsets();
  const controls = useWindowControlInsets();
  // Only a bar at the top of the window can lie under the status bar or the window's controls.
  const atTop = safeTop && {
    paddingTop: ui.space[2] + top,
    paddingLeft: ui.space[4] + controls.paddingLeft,
    paddingRight: ui.space[4] + controls.paddingRight,
  };
  return (
    <View style={[styles.row, styles.detailBar, atTop]}>
      <BackPill
        label={backLabel}
        onPress={onBack}
        style={!!backLabel && styles.boundedBack}
        testID={testID}
      />
      {!!title && (
        <Text
          accessibilityRole={hasHeadingBelow ? undefined : 'header'}
          numberOfLines={1}
          style={styles.crumb}
        >
          {title}
        </Text>
      )}
      <DragSpacer />
      {right}
    </View>
  );
}

function BackPill({
  label,
  onPress,
  style,
  testID,
}: {
  label?: string;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}) {
  const { theme } = useUnistyles();
  const back = t('common.back');
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label ? `${back} ${label}` : back}
      hitSlop={BACK_SLOP}
      onPress={onPress}
      style={({ pressed }) => [styles.back, pressed && styles.backPressed, style]}
      testID={testID}
    >
      <Icon name="chevron-back" size={15} color={theme.colors.text} />
      <Text numberOfLines={1} style={styles.backLabel}>
        {label || back}
      </Text>
    </Pressable>
  );
}

/** Fills the rest of the bar. Where the window has no title bar, the user drags the window here. */
function DragSpacer() {
  return <View style={styles.spacer} {...(isFramelessTopBar() && dragRegionProps())} />;
}

/** Larger texts make the bar higher, but smaller ones don't make it lower. */
function topBarHeight(fontScale: number): number {
  return 2 * ui.space[1] + 2 * ui.space[2] + Math.ceil(ui.type.label.lineHeight * Math.max(1, fontScale));
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center' },
  beforeLeft: { marginRight: ui.space[2] },
  detailBar: { gap: ui.space[2], paddingHorizontal: ui.space[4], paddingVertical: ui.space[2] },
  boundedBack: { maxWidth: '45%' },
  crumb: { ...ui.type.heading, color: theme.colors.text, flexShrink: 1 },
  spacer: { flex: 1, alignSelf: 'stretch' },
  back: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    height: ui.control.compact,
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.surfaceHigh,
    ...hitArea(BACK_SLOP),
  },
  backPressed: { backgroundColor: theme.colors.surfacePressed },
  backLabel: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text, flexShrink: 1 },
}));
