/** How the routes below a conversation are shown: beside it, over it, or as screens of their own. */
import type { NativeStackNavigationOptions } from 'expo-router';
import { type PlatformName, platformName } from '@/platform/runningApp';

/** A "page" is an ordinary screen. */
export type NavKind = 'page' | 'panel' | 'sheet';

/**
 * A "native" route is a screen or a sheet of the navigation stack. The others lie over the conversation and draw
 * themselves: a panel docked at the right, or a card in the centre or at the bottom of a dimmed window.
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
/** With less room beside it, a panel lies over the screen from which it has opened. */
export const PANEL_MIN_COMPANION_WIDTH = 400;

/** "sheet": panels with a sheet over them, which dims the screen too. */
export type PanelsAbove = 'none' | 'panels' | 'sheet';

/** The panels and sheets over this route. "none" also where another kind of screen lies over it. */
export function besidePanel(routes: readonly { key: string; name: string }[], routeKey: string): PanelsAbove {
  const own = routes.findIndex(({ key }) => key === routeKey);
  const kinds = routes.slice(own + 1).map(({ name }) => NAV_ROUTE_KINDS.get(name));
  if (own < 0 || !kinds.includes('panel') || kinds.includes(undefined)) return 'none';
  return kinds.includes('sheet') ? 'sheet' : 'panels';
}

/** Whether a screen above this one leaves nothing of it to be seen. Sheets do, and in a wide window panels too. */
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

/** Where a native sheet comes to rest, in parts of the screen's height. */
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
