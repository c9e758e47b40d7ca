/** A small round button under a message, with a tooltip for the mouse. */

import { useEffect, useRef, useState } from 'react';
import type { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName, type NamedIcon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Tooltip } from '@/components/ui/Tooltip';
import { ui } from '@/theme/sizeTokens';

export const TURN_ACTION_SIZE = 24;
/** The size that a finger hits without aiming. */
export const TOUCH_SIZE = 44;

export type TurnButton = {
  key: string;
  label: string;
  icon: IconName | NamedIcon;
  /** The action has just succeeded. */
  done?: boolean;
  disabled?: boolean;
  /** Takes the focus when it appears. */
  autoFocus?: boolean;
  onPress: () => void;
};

/** The tooltip opens towards the middle of the column, where no edge cuts it off. */
export function TurnActionButton({
  button,
  side,
  isForTouch,
}: {
  button: TurnButton;
  side: 'user' | 'agent';
  isForTouch: boolean;
}) {
  const { key, label, icon, done, disabled, autoFocus, onPress } = button;
  const { colors } = useUnistyles().theme;
  const [hovered, setHovered] = useState(false);
  const control = useRef<View>(null);
  useEffect(() => {
    if (autoFocus) control.current?.focus();
  }, [autoFocus]);
  return (
    <PlainPressable
      ref={control}
      accessibilityLabel={label}
      disabled={disabled}
      onPress={() => {
        setHovered(false);
        onPress();
      }}
      onHoverIn={() => setHovered(true)}
      onHoverOut={() => setHovered(false)}
      testID={`${side}-message-${key}`}
      feedback="fill"
      style={[styles.button, isForTouch && styles.touchButton]}
    >
      <Icon name={icon} size={14} color={done ? colors.success : colors.textSecondary} />
      {hovered && <Tooltip label={label} style={[styles.tooltip, styles[side]]} />}
    </PlainPressable>
  );
}

const styles = StyleSheet.create({
  button: {
    width: TURN_ACTION_SIZE,
    height: TURN_ACTION_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
  },
  touchButton: { width: TOUCH_SIZE, height: TOUCH_SIZE },
  tooltip: { bottom: TURN_ACTION_SIZE + 3 },
  user: { right: 0 },
  agent: { left: 0 },
});
