/** The context menu that the app draws itself: a panel at the given point, with at most one submenu beside it. */
import { useLayoutEffect, useRef, useState } from 'react';
import { type GestureResponderEvent, ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { lastInputModality } from '@/hooks/useFocusVisible';
import { ui } from '@/theme/sizeTokens';
import { WindowLayer } from '../layer/WindowLayer';
import { type Edges, frameForAnchor, popoverViewport } from '../popover/overlayGeometry';
import { useOverlayBounds } from '../popover/useOverlayBounds';
import { ContextMenuRow } from './ContextMenuRow';
import type {
  ContextMenuEntry,
  ContextMenuItem,
  ContextMenuOptions,
  ContextMenuSubmenu,
} from './contextMenu';
import { focusMenu, menuKeys } from './menuKeys';
import {
  flyoutEntries,
  MENU_LINE,
  MENU_PADDING,
  MENU_SEPARATOR_MARGIN,
  type MenuPlace,
  menuHeight,
  placeContextMenu,
  placeFlyout,
} from './menuLayout';

type ContextMenuOverlayProps = {
  options: ContextMenuOptions;
  /** A number that changes with every menu, so that one that replaces another starts with fresh state. */
  opening: number;
  onClose: () => void;
};

export function ContextMenuOverlay({ options, opening, onClose }: ContextMenuOverlayProps) {
  const { frame, window } = useOverlayBounds('menu');
  const insets = useSafeAreaInsets();
  const { x, y } = options.point;
  const usable =
    frame.width > 0 ? frameForAnchor(frame, { x, y, width: 0, height: 0 }) : { x: 0, y: 0, ...window };
  const viewport = popoverViewport(usable, window, insets, ui.space[2]);

  const dismiss = (event: GestureResponderEvent) => {
    // Browsers would otherwise send a click after the touch, to whatever lies under the backdrop.
    event.preventDefault();
    onClose();
  };

  return (
    <WindowLayer visible onRequestClose={onClose}>
      {/* This is no `Pressable`, which would take the end of the long press that opened the menu for a tap. */}
      <View
        testID="context-menu-backdrop"
        onStartShouldSetResponder={() => true}
        onResponderRelease={dismiss}
        {...{ onContextMenu: dismiss }}
        style={styles.backdrop}
      />
      <Panels key={opening} options={options} viewport={viewport} onClose={onClose} />
    </WindowLayer>
  );
}

type Flyout = { submenu: ContextMenuSubmenu; row: View; rowTop: number };

function Panels({
  options,
  viewport,
  onClose,
}: {
  options: ContextMenuOptions;
  viewport: Edges;
  onClose: () => void;
}) {
  const [flyout, setFlyout] = useState<Flyout | null>(null);
  const { density } = options;
  const place = placeContextMenu(options, viewport);
  const inner = flyout ? flyoutEntries(flyout.submenu) : [];

  const choose = (entry: ContextMenuItem | ContextMenuSubmenu, row: View) => {
    if (entry.type !== 'submenu') {
      onClose();
      entry.onSelect();
    } else if (flyout?.submenu === entry) {
      setFlyout(null);
    } else {
      row.measureInWindow((_x, rowTop) => setFlyout({ submenu: entry, row, rowTop }));
    }
  };

  return (
    <>
      <Panel
        testID="context-menu"
        entries={options.entries}
        place={place}
        density={density}
        expanded={flyout?.submenu}
        onChoose={choose}
        onScroll={() => setFlyout(null)}
      />
      {flyout && inner.length > 0 && (
        <Panel
          key={flyout.submenu.key}
          testID="context-menu-flyout"
          entries={inner}
          place={placeFlyout(place, flyout.rowTop, menuHeight(inner, density), viewport)}
          density={density}
          onChoose={choose}
          onBack={() => {
            focusMenu(flyout.row, false);
            setFlyout(null);
          }}
        />
      )}
    </>
  );
}

type PanelProps = Pick<ContextMenuOptions, 'density'> & {
  testID: string;
  entries: readonly ContextMenuEntry[];
  place: MenuPlace;
  expanded?: ContextMenuSubmenu;
  onChoose: (entry: ContextMenuItem | ContextMenuSubmenu, row: View) => void;
  onScroll?: () => void;
  onBack?: () => void;
};

function Panel({ testID, entries, place, density, expanded, onChoose, onScroll, onBack }: PanelProps) {
  const panel = useRef<View>(null);
  useLayoutEffect(() => focusMenu(panel.current, lastInputModality() === 'keyboard'), []);

  return (
    <View
      ref={panel}
      testID={testID}
      role="menu"
      tabIndex={-1}
      {...menuKeys(onBack)}
      {...{ onContextMenu: (event: GestureResponderEvent) => event.preventDefault() }}
      onPointerLeave={() => expanded || focusMenu(panel.current, false)}
      style={[styles.panel, place]}
    >
      <ScrollView
        bounces={false}
        keyboardShouldPersistTaps="always"
        onScroll={onScroll}
        scrollEventThrottle={100}
        contentContainerStyle={styles.rows}
      >
        {entries.map((entry) =>
          entry.type === 'separator' ? (
            <View
              key={entry.key}
              role="separator"
              style={[styles.separator, density !== 'compact' && styles.spaced]}
            />
          ) : (
            <ContextMenuRow
              key={entry.key}
              entry={entry}
              expanded={entry === expanded}
              onPress={(row) => onChoose(entry, row)}
            />
          ),
        )}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  backdrop: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
  panel: {
    position: 'absolute',
    overflow: 'hidden',
    borderWidth: MENU_LINE,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceHighest,
    boxShadow: '0 8px 24px rgba(0,0,0,0.2)',
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  rows: { paddingVertical: MENU_PADDING },
  separator: { height: MENU_LINE, marginHorizontal: ui.space[3], backgroundColor: theme.colors.divider },
  spaced: { marginVertical: MENU_SEPARATOR_MARGIN },
}));
