/** The frame around every screen, with the sidebar at its left and the desktop's browser pane at its right. */
import { Slot } from 'expo-router';
import { memo, useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { shellSizing } from '@/components/ui/layout/computeLayout';
import { ContentWidthOverride } from '@/components/ui/layout/contentWidth';
import { clampDockedBrowserPaneWidth, measuredWidth } from '@/components/ui/layout/layoutMetrics';
import { initPaneOcclusion } from '@/components/ui/occlusion/paneOcclusionBridge';
import { onDemand } from '@/components/ui/onDemand';
import { getCefBrowserPaneState } from '@/sync/browserPane/paneStore';
import { ResizeGrip } from './ResizeGrip';
import { SidebarDrawerToggle } from './SidebarDrawerToggle';
import { LoadedSidebarView } from './signedInViews';
import { usePaneArea } from './usePaneArea';
import { usePaneSlide } from './usePaneSlide';
import { storeSidebarWidth, useShellLayout } from './useShellLayout';
import { useShellResize } from './useShellResize';

// Only the desktop host has a browser pane.
const BrowserPaneColumn = onDemand(async () => (await import('./BrowserPaneColumn')).BrowserPaneColumn);

/**
 * Takes no props, so with `memo` a render of the root layout, such as at a change of path, doesn't
 * by itself render the whole frame again.
 */
export const SidebarNavigator = memo(function SidebarNavigator() {
  // Null until the first `onLayout` has measured the shell; the layout has to cope with that.
  const [shellWidth, setShellWidth] = useState<number | null>(null);
  // Each drag has its own state. Its `width` is null except during a drag, which is also how the
  // grips know when to show their line.
  const sidebarDrag = useShellResize();
  const paneDrag = useShellResize();
  const paneSlide = usePaneSlide();

  // Widths under the pointer go in here, so the columns follow a drag at once, before anything is
  // stored.
  const layout = useShellLayout({
    shellWidth,
    sidebarDragWidth: sidebarDrag.width,
    paneDragWidth: paneDrag.width,
    paneSlide,
  });
  const { showPermanentDrawer, drawerWidth, contentColumnWidth, paneColumnWidth } = shellSizing(layout);
  // The second argument is true only in the `open` phase, not while the pane slides, when its area
  // is still moving.
  const paneAreaRef = usePaneArea(paneColumnWidth, paneSlide.phase === 'open');
  useEffect(initPaneOcclusion, []);

  // Starts from the width on screen. The grip sits on the sidebar's right edge, so moving the
  // pointer right by 30 makes a column of 280 ask for 310.
  const dragSidebar = (pointerX: number) =>
    sidebarDrag.start({
      pointerX,
      width: drawerWidth,
      side: 'right',
      // Only the end of a drag reaches the store; until then the width lives in `sidebarDrag`.
      onDone: (width) => storeSidebarWidth(width, layout.shell.width),
    });
  // The mirror of `dragSidebar`: the grip is on the pane's left edge, so moving the pointer left
  // widens the pane.
  const dragPane = (pointerX: number) =>
    paneDrag.start({
      pointerX,
      width: paneColumnWidth,
      side: 'left',
      // Clamped against the shell's width before it is stored, so the saved width has already been
      // limited for this window.
      onDone: (width) =>
        getCefBrowserPaneState().setWidth(clampDockedBrowserPaneWidth(width, layout.shell.width)),
    });

  return (
    <View
      onLayout={({ nativeEvent }) =>
        setShellWidth((current) => measuredWidth(current, nativeEvent.layout.width))
      }
      style={styles.shell}
    >
      {showPermanentDrawer && (
        <View style={[styles.sidebar, { width: drawerWidth }]} testID="sidebar">
          <LoadedSidebarView />
        </View>
      )}
      <View role="main" style={styles.main}>
        <ContentWidthOverride width={contentColumnWidth}>
          <Slot />
        </ContentWidthOverride>
      </View>
      {layout.sidebar.mode === 'docked' && (
        <ResizeGrip
          x={drawerWidth}
          isResizing={sidebarDrag.width !== null}
          onStart={dragSidebar}
          testID="sidebar-grip"
        />
      )}
      {layout.pane.visible && (
        <BrowserPaneColumn pane={layout.pane} slide={paneSlide} areaRef={paneAreaRef}>
          <ResizeGrip x={0} isResizing={paneDrag.width !== null} onStart={dragPane} testID="pane-grip" />
        </BrowserPaneColumn>
      )}
      {layout.sidebar.showToggle && <SidebarDrawerToggle />}
    </View>
  );
});

/**
 * `overflow` clips the pane while it slides in from beyond the right edge. Without `minWidth: 0`,
 * wide content in a browser would keep the main column from shrinking and push its neighbours out.
 */
const styles = StyleSheet.create({
  shell: { flex: 1, flexDirection: 'row', overflow: 'hidden' },
  // The tooltips of its icons extend over the screen.
  sidebar: { zIndex: 1 },
  main: { flex: 1, minWidth: 0 },
});
