/** What screens read of the window's layout. Each hook renders its caller again only when its own part has changed. */
import { useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import {
  type HeaderButton,
  type LayoutRect,
  type OverlayKind,
  overlayFrameFor,
  type WindowLayout,
} from './computeLayout';
import type { Density } from './layoutMetrics';
import { registerOverlay, useWindowLayoutStore } from './windowLayoutStore';

export function useWindowLayout(): WindowLayout {
  return useWindowLayoutStore(({ layout }) => layout);
}

export function useLayoutRect(name: keyof WindowLayout['rects']): LayoutRect {
  return useWindowLayoutStore(useShallow(({ layout }) => layout.rects[name]));
}

export function useDensity(): Density {
  return useWindowLayoutStore(({ layout }) => layout.density);
}

export function useHeaderButtons(): readonly HeaderButton[] {
  return useWindowLayoutStore(useShallow(({ layout }) => layout.visibleButtons));
}

export function useIsWideShell(): boolean {
  return useWindowLayoutStore(({ layout }) => layout.split && layout.density !== 'compact');
}

export function useNativePaneMode(): WindowLayout['nativePane']['mode'] {
  return useWindowLayoutStore(({ layout }) => layout.nativePane.mode);
}

export function useOverlayFrame(kind: OverlayKind): LayoutRect {
  return useWindowLayoutStore(useShallow(({ layout }) => overlayFrameFor(layout, kind)));
}

/** Registers an overlay with the layout while the component is mounted and `active` is true. */
export function useOverlayRegistration(kind: OverlayKind, active = true): void {
  useEffect(() => (active ? registerOverlay(kind) : undefined), [kind, active]);
}
