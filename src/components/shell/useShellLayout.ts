/** Collects everything that determines the window's layout. Only this hook writes it to the layout store. */
import { usePathname } from 'expo-router';
import { useEffect, useLayoutEffect, useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import { useAuth } from '@/auth/AuthContext';
import {
  computeLayout,
  type WindowLayout,
  type WindowLayoutInput,
} from '@/components/ui/layout/computeLayout';
import { clampSidebarWidth } from '@/components/ui/layout/layoutMetrics';
import { layoutWriter } from '@/components/ui/layout/windowLayoutStore';
import { useFramelessLayoutStore } from '@/components/ui/window/framelessLayoutStore';
import { isMacTauri } from '@/components/ui/window/hostWindow';
import { useSystemCornerInsetsPublisher } from '@/components/ui/window/windowCorners';
import { WOBBA_ICON_RAIL_WIDTH } from '@/components/wobba/desktop/desktopMetrics';
import { useWobbaDesktopShellState } from '@/components/wobba/desktop/desktopShellState';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { platformName } from '@/platform/runningApp';
import { hasBrowserPane } from '@/sync/browserPane/paneToggle';
import { isPaneUserOpened } from '@/sync/browserPane/paneUserOpened';
import { isWobbaThreadRoute } from '@/sync/personas/wobbaRoutes';
import { useLocalSetting } from '@/sync/store/settingsHooks';
import { storage } from '@/sync/store/storage';
import { isTauri } from '@/utils/tauri';
import { type PaneSlide, paneAnimation } from './usePaneSlide';

/**
 * Gathers window size, settings, route and pane phase into one input, and computes the layout from
 * it during render. The same input then goes to the layout store in a layout effect, so the
 * returned layout and the store rest on equal values. Widths under the pointer travel separately
 * in `drag`, and the stored widths stay untouched while an edge moves.
 */
export function useShellLayout({
  shellWidth,
  sidebarDragWidth,
  paneDragWidth,
  paneSlide: { phase, sessionId: paneSessionId, width: paneWidth },
}: {
  shellWidth: number | null;
  sidebarDragWidth: number | null;
  paneDragWidth: number | null;
  paneSlide: PaneSlide;
}): WindowLayout {
  const { width, height } = useWindowDimensions();
  const split = useIsTablet();
  const { hasAppAccess } = useAuth();
  const { collapsed } = useWobbaDesktopShellState();
  const storedWidth = useLocalSetting('desktopSidebar').width;
  // A closing pane already counts as not open. `paneAnim` still says `closing` then, which is what
  // sets a pane that slides out apart from one that is gone, where it is `none`.
  const isPaneOpen = phase === 'opening' || phase === 'open';
  const paneAnim = paneAnimation(phase);
  const userOpened = isPaneUserOpened(paneSessionId);
  const kind = isWobbaThreadRoute(usePathname()) ? 'thread' : 'normal';

  // The input keeps its identity until one of these values changes, and the store is written only then.
  const input = useMemo(
    (): WindowLayoutInput => ({
      viewport: { width, height, scale: 1, shellWidth },
      platform: isMacTauri() ? 'mac' : hasBrowserPane() ? 'windows' : platformName(),
      formFactor: !split ? 'phone' : isTauri() ? 'desktop' : 'tablet',
      hasAppAccess,
      intent: {
        sidebar: { mode: collapsed ? 'rail' : 'auto', width: storedWidth, railWidth: WOBBA_ICON_RAIL_WIDTH },
        pane: {
          open: isPaneOpen,
          width: paneWidth,
          presentation: 'dock',
          userOpened,
        },
        contextRailHidden: false,
      },
      context: {
        kind,
        local: true,
        hasCall: false,
        hasMemory: false,
        pendingInHeader: false,
        hasSearch: false,
        split,
      },
      drag: { sidebarWidth: sidebarDragWidth, paneWidth: paneDragWidth },
      paneAnim,
      overlays: [],
    }),
    [
      width,
      height,
      shellWidth,
      split,
      hasAppAccess,
      collapsed,
      storedWidth,
      isPaneOpen,
      paneWidth,
      userOpened,
      kind,
      sidebarDragWidth,
      paneDragWidth,
      paneAnim,
    ],
  );
  const layout = useMemo(() => computeLayout(input), [input]);

  // A layout effect runs before the browser paints, so the store is written before the new layout
  // becomes visible. Writing during render instead would update other components while this one
  // renders.
  useLayoutEffect(() => {
    layoutWriter.apply(input);
    const { setContentEdges, setSidebarToggleAtContentLeft } = useFramelessLayoutStore.getState();
    // The content reaches the window's left edge unless a sidebar is docked, and the right edge
    // unless the pane reserves a column.
    setContentEdges(!layout.sidebar.docked, !layout.pane.reservesColumn);
    setSidebarToggleAtContentLeft(layout.sidebar.showToggle);
  }, [input, layout]);
  useSystemCornerInsetsPublisher(width, height);

  const isPanelDocked = layout.sidebar.mode === 'docked';
  const effectiveWidth = layout.shell.width;
  // Fits the stored width to the shell again whenever either changes, for instance after the
  // window has shrunk. A rail or hidden sidebar is skipped, and so is a width of null, which means
  // that none is stored. The clamped width replaces the stored one, so the earlier, wider value
  // isn't kept.
  useEffect(() => {
    if (isPanelDocked && storedWidth !== null) storeSidebarWidth(storedWidth, effectiveWidth);
  }, [isPanelDocked, storedWidth, effectiveWidth]);

  return layout;
}

/** Clamps the width to what the shell has room for, and stores it. */
export function storeSidebarWidth(wanted: number, shellWidth: number): void {
  const { localSettings, applyLocalSettings } = storage.getState();
  const { mode, width: stored } = localSettings.desktopSidebar;
  const width = clampSidebarWidth(wanted, shellWidth);
  // Storing changes `storedWidth`, which runs the effect above again. Skipping an equal width ends
  // that cycle. `mode` is passed along as it was, so that only the width changes.
  if (width !== stored) applyLocalSettings({ desktopSidebar: { mode, width } });
}
