/** A small round button under a message, with a tooltip for the mouse. */

import { useEffect, useRef, useState } from 'react';
import type { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { touchSlop } from '@/components/ui/hitArea';
import { Icon, type IconName, type NamedIcon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Tooltip } from '@/components/ui/Tooltip';
import { ui } from '@/theme/sizeTokens';

export const TURN_ACTION_SIZE = 24;
export const TURN_ACTION_GAP = ui.space[1];
/** The area for a finger ends halfway to the next button. */
const SLOP = {
  top: touchSlop(TURN_ACTION_SIZE),
  bottom: touchSlop(TURN_ACTION_SIZE),
  left: TURN_ACTION_GAP / 2,
  right: TURN_ACTION_GAP / 2,
};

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
export function TurnActionButton({ button, side }: { button: TurnButton; side: 'user' | 'agent' }) {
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
      hitSlop={SLOP}
      style={[styles.button, disabled && styles.disabled]}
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
    _web: { _before: { left: -SLOP.left, right: -SLOP.right } },
  },
  disabled: { opacity: 0.55 },
  tooltip: { bottom: TURN_ACTION_SIZE + 3 },
  user: { right: 0 },
  agent: { left: 0 },
});
