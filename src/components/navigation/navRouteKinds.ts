/** Defines how the routes of a conversation's pages are shown: beside it, over it, or as separate screens. */
import type { NativeStackNavigationOptions } from 'expo-router';
import { type PlatformName, platformName } from '@/platform/runningApp';

/** "page" is an ordinary screen. */
export type NavKind = 'page' | 'panel' | 'sheet';

/**
 * "native" is a screen or a sheet of the navigation stack. All others are drawn by the app over the
 * conversation: a panel docked at the right, or a card in the centre or at the bottom of a dimmed window.
 */
export type NavFrame = 'native' | 'side' | 'center' | 'bottom';

export const NAV_ROUTE_KINDS: ReadonlyMap<string, NavKind> = new Map([
  ['session/[id]/details', 'panel'],
  ['session/[id]/task/[taskId]', 'panel'],
  ['session/[id]/card/[cardId]', 'panel'],
  ['session/[id]/task-thread/[threadId]', 'panel'],
  ['session/[id]/detail-item', 'sheet'],
  ['session/[id]/new-task', 'sheet'],
]);

/** Includes the sheets, since everything over a conversation is dismissed together. */
export const NAV_PANEL_ROUTES: ReadonlySet<string> = new Set(NAV_ROUTE_KINDS.keys());

export const PANEL_WIDTH = 440;
/** If less than this remains beside a panel, it covers the screen from which it has opened. */
export const PANEL_MIN_COMPANION_WIDTH = 400;

/** "sheet" means panels and a sheet over them, which dims the screen too. */
export type PanelsAbove = 'none' | 'panels' | 'sheet';

/** Returns which panels and sheets lie over this route, or "none" if another kind of screen covers it. */
export function besidePanel(routes: readonly { key: string; name: string }[], routeKey: string): PanelsAbove {
  const own = routes.findIndex(({ key }) => key === routeKey);
  const kinds = routes.slice(own + 1).map(({ name }) => NAV_ROUTE_KINDS.get(name));
  if (own < 0 || !kinds.includes('panel') || kinds.includes(undefined)) return 'none';
  return kinds.includes('sheet') ? 'sheet' : 'panels';
}

/** Whether a route above this one hides it completely. Sheets never do, and panels don't in a wide window. */
export function isCoveredRoute(
  routes: readonly { key: string; name: string }[],
  routeKey: string,
  split: boolean,
): boolean {
  const own = routes.findIndex(({ key }) => key === routeKey);
  return routes.slice(own + 1).some(({ name }) => {
    const kind = NAV_ROUTE_KINDS.get(name);
    return kind === undefined || kind === 'page' || (kind === 'panel' && !split);
  });
}

/** Resting positions of a native sheet, as shares of the screen's height. */
export const SHEET_DETENTS = [0.6, 1];

export function navFrame(kind: NavKind, split: boolean, platform: PlatformName = platformName()): NavFrame {
  switch (kind) {
    case 'page':
      return 'native';
    case 'panel':
      return split ? 'side' : 'native';
    case 'sheet':
      if (split) return 'center';
      return platform === 'web' ? 'bottom' : 'native';
  }
}

export function navRouteOptions(
  kind: NavKind,
  split: boolean,
  platform: PlatformName = platformName(),
): NativeStackNavigationOptions {
  const options = { headerShown: false, gestureEnabled: true, fullScreenGestureEnabled: false };
  if (navFrame(kind, split, platform) !== 'native') {
    return {
      ...options,
      presentation: 'transparentModal',
      animation: platform === 'web' ? 'none' : 'fade',
      contentStyle: { backgroundColor: 'transparent' },
    };
  }
  if (kind === 'sheet') {
    return {
      ...options,
      presentation: 'formSheet',
      sheetAllowedDetents: SHEET_DETENTS,
      sheetGrabberVisible: true,
      sheetInitialDetentIndex: 0,
      sheetExpandsWhenScrolledToEdge: true,
    };
  }
  return { ...options, animation: 'default' };
}
