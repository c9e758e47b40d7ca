import { useRef, useState } from 'react';
import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { Icon } from '../icons/Icon';
import { Text } from '../Text';
import type { ContextMenuItem, ContextMenuSubmenu } from './contextMenu';
import { focusMenu } from './menuKeys';
import { MENU_ROW_HEIGHT } from './menuLayout';

const GLYPH = 16;

type ContextMenuRowProps = {
  entry: ContextMenuItem | ContextMenuSubmenu;
  /** Whether its submenu is open. */
  expanded: boolean;
  onPress: (row: View) => void;
};

/**
 * A row of a context menu. Pointer and keyboard share one highlight, since the row under the pointer takes
 * the focus.
 */
export function ContextMenuRow({ entry, expanded, onPress }: ContextMenuRowProps) {
  const { colors } = useUnistyles().theme;
  const row = useRef<View>(null);
  const [focused, setFocused] = useState(false);
  const item = entry.type === 'submenu' ? null : entry;
  const checkable = item?.checked !== undefined;
  const glyph = checkable ? item.checked && 'checkmark' : entry.icon;
  const isRed = item?.destructive && !item.disabled;
  const color = item?.disabled ? colors.textSecondary : colors.text;

  return (
    <Pressable
      ref={row}
      testID={`context-menu-${entry.key}`}
      role="menuitem"
      aria-checked={item?.checked}
      {...(item ? null : { 'aria-haspopup': 'menu', 'aria-expanded': expanded })}
      disabled={item?.disabled}
      onPress={() => row.current && onPress(row.current)}
      // This doesn't react to hover: a row that scrolls under a resting pointer must not take the focus from
      // the keyboard.
      onPointerMove={() => focusMenu(row.current, false)}
      onFocus={() => setFocused(true)}
      onBlur={() => setFocused(false)}
      style={({ pressed }) => [
        styles.row,
        (pressed || focused || expanded) && styles.marked,
        item?.disabled && styles.disabled,
      ]}
    >
      <View style={styles.slot}>
        {glyph ? <Icon name={glyph} size={GLYPH} color={isRed ? colors.warningCritical : color} /> : null}
      </View>
      <Text numberOfLines={1} style={[styles.label, { color: isRed ? colors.ink.warningCritical : color }]}>
        {entry.label}
      </Text>
      {!item && <Icon name="chevron-forward" size={GLYPH} color={colors.textSecondary} />}
    </Pressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: MENU_ROW_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  // The colour of pressed surfaces hardly differs from the panel's own.
  marked: { backgroundColor: theme.colors.accent.subtle },
  disabled: { opacity: 0.45 },
  slot: { width: GLYPH },
  label: { ...ui.type.label, flex: 1 },
}));
