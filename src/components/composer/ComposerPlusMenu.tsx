/** The menu of a composer's plus button, in a card above the button. */
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { Platform, Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { touchSize } from '@/components/ui/hitArea';
import { hoverFill } from '@/components/ui/hoverFill';
import { Icon } from '@/components/ui/icons/Icon';
import { focusMenu, menuKeys } from '@/components/ui/menu/menuKeys';
import { FloatingOverlay } from '@/components/ui/popover/FloatingOverlay';
import { useAnchorRect } from '@/components/ui/popover/useAnchorRect';
import { useOverlayBounds } from '@/components/ui/popover/useOverlayBounds';
import { Text } from '@/components/ui/Text';
import { useCloseOnBack } from '@/hooks/useCloseOnBack';
import { lastInputModality } from '@/hooks/useFocusVisible';
import { useGlobalKeyboard } from '@/hooks/useGlobalKeyboard';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { type ComposerPlusItem, plusItemTestId, plusMenuPlacement } from './plusMenu';

export type ComposerPlusMenuProps = {
  open: boolean;
  items: readonly ComposerPlusItem[];
  onClose: () => void;
  layout?: 'list' | 'grid';
  /** The height of whatever covers the top of the screen. */
  topObstruction?: number;
};

const LIST_WIDTH = 260;
/** The distance from the composer's lower edge, which leaves the row of the plus button free. */
const BOTTOM = 46;
const SIDE = 8;
const EDGE_GAP = 12;
const CARD_BORDER = 1;
/** The distance around the container within which a press closes the menu. */
const CATCHER_REACH = -1000;
const CELL_RADIUS = 14;
const GREY_GLYPH = '#8E8E93';
const RED_GLYPH = '#FF453A';
const RED_TILE = 'rgba(255, 69, 58, 0.12)';

export function ComposerPlusMenu({ open, ...rest }: ComposerPlusMenuProps) {
  return open ? <OpenMenu {...rest} /> : null;
}

function OpenMenu({
  items,
  onClose,
  layout = 'list',
  topObstruction = 0,
}: Omit<ComposerPlusMenuProps, 'open'>) {
  const insets = useSafeAreaInsets();
  const { window } = useOverlayBounds('popover');
  const layer = useRef<View>(null);
  const anchor = useRef<View>(null);
  const menu = useRef<View>(null);
  const anchorRect = useAnchorRect(anchor, JSON.stringify(window));
  const [contentHeight, setContentHeight] = useState<number | null>(null);
  // After a click or tap, the focus stays in the text, and the soft keyboard stays open.
  useLayoutEffect(() => {
    if (lastInputModality() === 'keyboard') focusMenu(menu.current, true);
  }, []);

  const isGrid = layout === 'grid';
  const room = {
    top: insets.top + topObstruction + EDGE_GAP,
    bottom: window.height - insets.bottom - EDGE_GAP,
  };
  const isMeasured = anchorRect && contentHeight !== null;
  const placement = isMeasured ? plusMenuPlacement({ anchorY: anchorRect.y, contentHeight, room }) : null;

  useGlobalKeyboard((event) => {
    if (event.key !== 'Escape') return;
    // Otherwise, the key would also stop the agent.
    event.preventDefault();
    event.stopPropagation();
    onClose();
  });
  useOutsidePress(layer, onClose);
  useCloseOnBack(onClose);

  const rows = items
    .filter(({ disabled }) => !disabled)
    .map((item) => {
      const choose = () => {
        onClose();
        item.onPress();
      };
      const Entry = isGrid ? GridCell : ListRow;
      return <Entry key={item.id} item={item} onPress={choose} />;
    });

  return (
    <View ref={layer} pointerEvents="box-none" style={styles.layer}>
      <Pressable aria-hidden tabIndex={-1} onPress={onClose} style={styles.catcher} />
      <View ref={anchor} collapsable={false} pointerEvents="none" style={styles.anchor} />
      <View
        ref={menu}
        role="menu"
        tabIndex={-1}
        testID="composer-plus-menu"
        {...menuKeys()}
        style={[
          styles.menu,
          isGrid ? styles.wide : { width: LIST_WIDTH },
          placement ? { transform: [{ translateY: placement.shift }] } : styles.unplaced,
        ]}
      >
        <FloatingOverlay
          maxHeight={placement?.maxHeight ?? window.height}
          showScrollIndicator
          keyboardShouldPersistTaps="always"
        >
          <View
            onLayout={({ nativeEvent }) => setContentHeight(nativeEvent.layout.height + 2 * CARD_BORDER)}
            style={isGrid ? styles.grid : styles.list}
            testID={isGrid ? 'composer-plus-grid' : undefined}
          >
            {rows}
          </View>
        </FloatingOverlay>
      </View>
    </View>
  );
}

type EntryProps = { item: ComposerPlusItem; onPress: () => void };

function ListRow({ item: { id, label, detail, icon, destructive }, onPress }: EntryProps) {
  return (
    <Pressable
      role="menuitem"
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      testID={plusItemTestId(id)}
    >
      <View style={[styles.rowTile, destructive && { backgroundColor: RED_TILE }]}>
        <Icon name={icon} size={16} color={destructive ? RED_GLYPH : GREY_GLYPH} />
      </View>
      <View style={styles.words}>
        <Text numberOfLines={1} style={[styles.label, destructive && styles.destructive]}>
          {label}
        </Text>
        {detail ? (
          <Text numberOfLines={1} style={styles.detail}>
            {detail}
          </Text>
        ) : null}
      </View>
    </Pressable>
  );
}

function GridCell({ item: { id, label, icon }, onPress }: EntryProps) {
  const { text } = useUnistyles().theme.colors;
  return (
    <Pressable
      role="menuitem"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [styles.cell, pressed && styles.pressed]}
      testID={plusItemTestId(id)}
    >
      <View style={styles.cellTile}>
        <Icon name={icon} size={26} color={text} />
      </View>
      <Text numberOfLines={2} style={styles.cellLabel}>
        {label}
      </Text>
    </Pressable>
  );
}

/** Closes the menu for presses that the catcher doesn't reach, such as those on the sidebars of a wide window. */
function useOutsidePress(layer: RefObject<unknown>, onPress: () => void): void {
  const press = useEffectEvent(({ target }: Event) => {
    const element = layer.current;
    if (element instanceof HTMLElement && target instanceof Node && !element.contains(target)) onPress();
  });
  useEffect(() => {
    if (Platform.OS !== 'web') return;
    const handlePointerDown = (event: Event) => press(event);
    // In the capture phase, so that the menu closes before the pressed element reacts.
    document.addEventListener('pointerdown', handlePointerDown, { capture: true });
    return () => document.removeEventListener('pointerdown', handlePointerDown, { capture: true });
  }, []);
}

const styles = StyleSheet.create((theme) => ({
  layer: { ...StyleSheet.absoluteFillObject, zIndex: 1 },
  catcher: {
    position: 'absolute',
    top: CATCHER_REACH,
    right: CATCHER_REACH,
    bottom: CATCHER_REACH,
    left: CATCHER_REACH,
    _web: { cursor: 'default' },
  },
  anchor: { position: 'absolute', bottom: BOTTOM, left: SIDE, width: 1, height: 0 },
  menu: { position: 'absolute', bottom: BOTTOM, left: SIDE, outlineStyle: 'solid', outlineWidth: 0 },
  wide: { right: SIDE },
  unplaced: { opacity: 0 },
  list: { padding: ui.space[1] },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    minHeight: touchSize(ui.control.default),
    paddingHorizontal: ui.space[2],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.control,
    outlineStyle: 'solid',
    outlineWidth: 0,
    outlineOffset: -2,
    _web: {
      ...hoverFill(theme.colors.surfacePressed)._web,
      '_focus-visible': { outlineWidth: 2, outlineColor: theme.colors.overlay.focusRing },
    },
  },
  rowTile: {
    width: 26,
    height: 26,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.space[2],
  },
  words: { flex: 1, minWidth: 0 },
  label: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  destructive: { color: theme.colors.ink.warningCritical },
  detail: { ...ui.type.caption, color: theme.colors.textSecondary },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[2], padding: ui.space[3] },
  cell: {
    width: 72,
    alignItems: 'center',
    gap: ui.space[1],
    paddingVertical: ui.space[1],
    borderRadius: CELL_RADIUS,
    outlineStyle: 'solid',
    outlineWidth: 0,
    outlineOffset: -2,
    _web: {
      ...hoverFill(theme.colors.surfacePressed)._web,
      '_focus-visible': { outlineWidth: 2, outlineColor: theme.colors.overlay.focusRing },
    },
  },
  cellTile: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: CELL_RADIUS,
    backgroundColor: theme.colors.chat.panel,
  },
  cellLabel: { ...ui.type.caption, color: theme.colors.text, textAlign: 'center' },
  pressed: { backgroundColor: theme.colors.surfacePressed },
}));
