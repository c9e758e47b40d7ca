/**
 * Shows the name of the controlled computer and the state of the connection, with buttons for what touches on the
 * picture can't do.
 */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { touchGap } from '@/components/ui/hitArea';
import { hoverFill } from '@/components/ui/hoverFill';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { REMOTE_COLORS } from './remoteLook';
import type { InputMode } from './touchRoute';

/**
 * How far beyond its edges a button still takes touches, on each side.
 */
const TOUCH_MARGIN = 6;

/** Keeps the focus in the text field, from which browsers would otherwise move it to the pressed button. */
const KEEPS_FOCUS = { onMouseDown: (event: { preventDefault(): void }) => event.preventDefault() };

/**
 * A button whose label is both its visible text and its accessible name. The icon is optional and
 * only decorates the label, so a button without one is still understandable.
 */
export function ToolButton({
  icon,
  label,
  onPress,
  danger = false,
  testID,
}: {
  icon?: IconName;
  label: string;
  onPress: () => void;
  /**
   * Swaps the background and the hover colour. Its style comes after the common one in the array,
   * so its colours win.
   */
  danger?: boolean;
  testID?: string;
}) {
  return (
    <PlainPressable
      aria-label={label}
      hitSlop={TOUCH_MARGIN}
      onPress={onPress}
      style={[styles.button, danger && styles.danger]}
      testID={testID}
    >
      {icon && <Icon name={icon} size={ui.space[4]} color={REMOTE_COLORS.title} />}
      <Text numberOfLines={1} style={styles.buttonLabel}>
        {label}
      </Text>
    </PlainPressable>
  );
}

type RemoteToolbarProps = {
  title: string;
  status: string;
  /**
   * The mode in use now, which the mode button shows by its icon and label.
   */
  mode: InputMode;
  /**
   * Whether the picture is enlarged. The 1:1 button exists only meanwhile.
   */
  zoomed: boolean;
  onSwitchMode: () => void;
  onResetZoom: () => void;
  onKeyboard: () => void;
  /**
   * Receives the key's name as key frames use it, such as "escape", and not the label on the
   * button.
   */
  onKey: (key: string) => void;
  onCopy: () => void;
  onPaste: () => void;
  onEnd: () => void;
};

/**
 * Keeps no state of its own: what it shows comes from the props, and each press goes to a
 * callback. The handler that keeps the focus sits on the bar and not on the buttons, because a
 * mouse press bubbles up from them. A new button inside the bar is therefore covered without
 * further work.
 */
export function RemoteToolbar({
  title,
  status,
  mode,
  zoomed,
  onSwitchMode,
  onResetZoom,
  onKeyboard,
  onKey,
  onCopy,
  onPaste,
  onEnd,
}: RemoteToolbarProps) {
  // The insets are added to the bar's own padding, so its background reaches the screen's edges
  // while its content stays clear of a notch. The bottom inset isn't needed, since only the bar's
  // top and sides make room for it.
  const { top, left, right } = useSafeAreaInsets();
  // Selects the icon and the label together, so that they can't disagree. Both name the current
  // mode, not the one that a press leads to.
  const isDirect = mode === 'direct';
  return (
    <View
      style={[
        styles.bar,
        {
          paddingTop: top + ui.space[2],
          paddingLeft: left + ui.space[3],
          paddingRight: right + ui.space[3],
        },
      ]}
      role="toolbar"
      {...KEEPS_FOCUS}
    >
      <View style={styles.words}>
        <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        <Text numberOfLines={1} style={styles.status} testID="remote-status">
          {status}
        </Text>
      </View>
      <ToolButton
        icon={isDirect ? 'finger-print-outline' : 'tablet-landscape-outline'}
        label={t(isDirect ? 'remoteControl.modeDirect' : 'remoteControl.modeTrackpad')}
        onPress={onSwitchMode}
        testID="remote-mode"
      />
      {zoomed && (
        <ToolButton icon="contract-outline" label="1:1" onPress={onResetZoom} testID="remote-reset-zoom" />
      )}
      <ToolButton icon="keypad-outline" label={t('remoteControl.keyboard')} onPress={onKeyboard} />
      <ToolButton label="Esc" onPress={() => onKey('escape')} />
      <ToolButton label="Tab" onPress={() => onKey('tab')} />
      <ToolButton label="Enter" onPress={() => onKey('enter')} />
      <ToolButton icon="copy-outline" label={t('remoteControl.copy')} onPress={onCopy} />
      <ToolButton icon="clipboard-outline" label={t('remoteControl.paste')} onPress={onPaste} />
      <ToolButton
        icon="stop-circle-outline"
        label={t('remoteControl.end')}
        onPress={onEnd}
        danger
        testID="remote-end"
      />
    </View>
  );
}

/**
 * The name and status start from a width of 140, take the space that is left, and may shrink to
 * nothing because of `minWidth: 0`. A long name is therefore cut off after one line instead of
 * pushing the buttons away. Where the buttons still don't fit beside it, the bar wraps them into
 * further rows, aligned to the right.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: touchGap(ui.control.compact, ui.space[2]),
    paddingBottom: ui.space[2],
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: REMOTE_COLORS.line,
    backgroundColor: REMOTE_COLORS.toolbar,
  },
  words: { flexGrow: 1, flexShrink: 1, flexBasis: 140, minWidth: 0 },
  title: { ...ui.type.secondary, ...semiBoldText(), color: REMOTE_COLORS.title },
  status: { ...ui.type.caption, color: REMOTE_COLORS.status },
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    minHeight: ui.control.compact,
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.control,
    backgroundColor: REMOTE_COLORS.button,
    ...hoverFill(REMOTE_COLORS.buttonHover),
  },
  danger: { backgroundColor: REMOTE_COLORS.danger, ...hoverFill(REMOTE_COLORS.dangerHover) },
  buttonLabel: { ...ui.type.caption, ...semiBoldText(), color: REMOTE_COLORS.title },
});
