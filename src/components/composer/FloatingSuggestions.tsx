/** The shared parts of the lists above a composer: their position, their rows, and that the text keeps the focus. */
import { type ReactNode, useEffect, useRef } from 'react';
import { Platform, Pressable, type ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { hoverFill } from '@/components/ui/hoverFill';
import { useAnchorRect } from '@/components/ui/popover/useAnchorRect';
import { useOverlayBounds } from '@/components/ui/popover/useOverlayBounds';
import { ui } from '@/theme/sizeTokens';

const GAP = ui.space[2];
const MARK_WIDTH = 3;
/** The height of two rows. A lower list would be useless, even if it then reaches beyond the screen. */
const MIN_HEIGHT = 96;

/**
 * Floats above its position, at the full width. The children get the height that is left up to the top of the screen.
 */
export function FloatingSuggestions({
  topObstruction = 0,
  children,
}: {
  /** The height of whatever covers the top of the screen. */
  topObstruction?: number;
  children: (maxHeight: number) => ReactNode;
}) {
  const { top } = useSafeAreaInsets();
  const { window } = useOverlayBounds('popover');
  const anchor = useRef<View>(null);
  const rect = useAnchorRect(anchor, JSON.stringify(window));
  const room = rect ? rect.y - top - topObstruction - GAP : window.height;
  return (
    <View ref={anchor} collapsable={false} pointerEvents="box-none" style={styles.anchor}>
      <View pointerEvents="box-none" style={styles.layer} {...KEEP_FOCUS}>
        {children(Math.max(MIN_HEIGHT, room))}
      </View>
    </View>
  );
}

/** The rows are not tab stops, since keys move the selection while the text keeps the focus. */
export function SuggestionRow({
  id,
  selected,
  height,
  onPress,
  children,
  testID,
}: {
  /** From `suggestionId`, so that the field can name the selected row. */
  id?: string;
  selected: boolean;
  height: number;
  onPress: () => void;
  children: ReactNode;
  testID?: string;
}) {
  return (
    <Pressable
      id={id}
      role="option"
      aria-selected={selected}
      tabIndex={-1}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        { height },
        selected && styles.selected,
        pressed && styles.pressed,
      ]}
      testID={testID}
    >
      {selected && <View style={styles.mark} />}
      {children}
    </Pressable>
  );
}

/** Scrolls so that one row stays in view above the selected one. */
export function useSelectedRowInView(selectedIndex: number, rowHeight: number) {
  const list = useRef<ScrollView>(null);
  useEffect(() => {
    if (selectedIndex < 0) return;
    list.current?.scrollTo({ y: Math.max(0, (selectedIndex - 1) * rowHeight), animated: true });
  }, [selectedIndex, rowHeight]);
  return list;
}

/** React Native's types have the role of the rows, but not that of the list. */
export const LIST_ROLE: object = Platform.OS === 'web' ? { role: 'listbox' } : {};

// A browser would move the focus. On a phone the keyboard would then close, and the row would move away from under the
// finger.
const KEEP_FOCUS = Platform.OS === 'web' && {
  onMouseDown: (event: { preventDefault(): void }) => event.preventDefault(),
};

const styles = StyleSheet.create((theme) => ({
  anchor: { height: 0, zIndex: 20 },
  layer: { position: 'absolute', right: 0, bottom: 0, left: 0, paddingBottom: ui.space[1] },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[3],
    _web: hoverFill(theme.colors.surfacePressed)._web,
  },
  selected: { backgroundColor: theme.colors.surfaceSelected },
  // A mark is needed, because the two backgrounds are nearly the same in some themes.
  mark: {
    position: 'absolute',
    top: '25%',
    bottom: '25%',
    left: MARK_WIDTH,
    width: MARK_WIDTH,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.text,
  },
  pressed: { backgroundColor: theme.colors.surfacePressed },
}));
