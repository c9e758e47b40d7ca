import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import { type GestureResponderEvent, Platform, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import type { ContextMenuItem } from '@/components/ui/menu/contextMenu';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { useOverlayBounds } from '@/components/ui/popover/useOverlayBounds';
import { Text } from '@/components/ui/Text';
import { useCloseOnBack } from '@/hooks/useCloseOnBack';
import { ui } from '@/theme/sizeTokens';
import {
  closeMessageSelection,
  flatMenuItems,
  type MessageSelectionMenu,
  useMessageSelectionStore,
} from './messageSelectionStore';
import {
  HANDLE_CLEARANCE,
  MENU_CELL,
  MENU_INNER_SPACING,
  menuSize,
  placeSelectionMenu,
  touchClosesMenu,
} from './selectionMenuLayout';

type TouchWatcher = (point: { x: number; y: number }) => void;

/**
 * Shows the menu of the selected message over the app. It is not an overlay, since the selection beneath must stay
 * touchable.
 */
export function MessageSelectionHost({ children }: { children: ReactNode }) {
  const menu = useMessageSelectionStore((state) => state.menu);
  const watcher = useRef<TouchWatcher>(null);
  const watchTouch = ({ nativeEvent }: GestureResponderEvent) => {
    watcher.current?.({ x: nativeEvent.pageX, y: nativeEvent.pageY });
    return false;
  };

  return (
    <View style={styles.host} onStartShouldSetResponderCapture={watchTouch}>
      {children}
      {menu && <OpenMenu menu={menu} ref={watcher} />}
    </View>
  );
}

function OpenMenu({ menu, ref }: { menu: MessageSelectionMenu; ref: Ref<TouchWatcher> }) {
  const { window } = useOverlayBounds('menu');
  const insets = useSafeAreaInsets();
  const items = flatMenuItems(menu.entries);
  const size = menuSize(items.length);
  const { left, top } = placeSelectionMenu({
    anchor: menu.anchor,
    menu: size,
    window,
    insets,
    gap: ui.space[2],
    margin: ui.space[2],
    handleClearance: HANDLE_CLEARANCE,
  });

  useImperativeHandle(ref, () => (point) => {
    if (touchClosesMenu(point, menu, { x: left, y: top, ...size })) closeMessageSelection();
  });
  useEffect(closeOnEscape, []);
  useCloseOnBack(closeMessageSelection);

  if (menu.dragging) return null;
  return (
    <View testID="selection-menu" style={[styles.card, { left, top, width: size.width }]}>
      {items.map((item) => (
        <MenuCell key={item.key} item={item} />
      ))}
    </View>
  );
}

function MenuCell({ item: { key, label, icon, disabled, onSelect } }: { item: ContextMenuItem }) {
  const { theme } = useUnistyles();
  return (
    <PlainPressable
      testID={`selection-menu-${key}`}
      aria-label={label}
      disabled={disabled}
      onPress={() => onSelect()}
      style={[styles.cell, disabled && styles.disabled]}
      pressedStyle={styles.pressed}
    >
      <Icon name={icon ?? 'ellipsis-horizontal'} size={20} color={theme.colors.overlay.hudText} />
      <Text numberOfLines={1} style={styles.label}>
        {label}
      </Text>
    </PlainPressable>
  );
}

function closeOnEscape(): (() => void) | undefined {
  if (Platform.OS !== 'web') return;
  const onKey = (event: KeyboardEvent) => {
    if (event.key === 'Escape') closeMessageSelection();
  };
  // Listens in the capture phase, since text fields stop the propagation of their key events.
  document.addEventListener('keydown', onKey, true);
  return () => document.removeEventListener('keydown', onKey, true);
}

const styles = StyleSheet.create((theme) => ({
  host: { flex: 1 },
  card: {
    position: 'absolute',
    zIndex: 1000,
    flexDirection: 'row',
    flexWrap: 'wrap',
    padding: MENU_INNER_SPACING,
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.overlay.hud,
    boxShadow: `0 ${ui.space[1]}px ${ui.space[3]}px rgba(0,0,0,0.25)`,
  },
  cell: {
    ...MENU_CELL,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    borderRadius: ui.radius.control - MENU_INNER_SPACING,
  },
  disabled: { opacity: 0.4 },
  pressed: { backgroundColor: 'rgba(255, 255, 255, 0.12)' },
  label: {
    ...ui.type.caption,
    maxWidth: '100%',
    paddingHorizontal: 2,
    textAlign: 'center',
    color: theme.colors.overlay.hudText,
  },
}));
