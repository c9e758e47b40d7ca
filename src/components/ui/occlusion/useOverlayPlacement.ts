/** Keeps overlays and side panels clear of the desktop's browser pane. */
import { useEffect } from 'react';
import type { OverlayKind } from '../layout/computeLayout';
import { useOverlayRegistration } from '../layout/windowLayoutHooks';
import { useWindowLayoutStore } from '../layout/windowLayoutStore';
import { type OverlaySpace, occludesPane, overlayRightInset } from './occlusionPolicy';
import { startPaneOcclusionBridge } from './paneOcclusionBridge';
import { paneOcclusionModes } from './paneOcclusionHost';

/**
 * Returns the distance of the overlay's right edge from the right edge of its space, and whether the pane
 * makes way for it.
 */
export function useOverlayPlacement(
  kind: OverlayKind,
  { space, active = true }: { space: OverlaySpace; active?: boolean },
): { rightInset: number; occluded: boolean } {
  // The compiler would memoise the host's capabilities from the first render, when the host hasn't answered
  // yet.
  'use no memo';
  useOverlayRegistration(kind, active);
  // This must be the same kind of effect as the registration's and follow it. It is then cleaned up later,
  // when the bridge has already made the pane live.
  useEffect(startPaneOcclusionBridge, []);

  const occluded = occludesPane(kind, paneOcclusionModes());
  return { rightInset: useRightInset(space, occluded), occluded };
}

/**
 * Returns how far content inside the shell, such as a side panel, stays to the left of a pane that covers the
 * main column.
 */
export function usePaneSideInset(): number {
  return useRightInset('tree', false);
}

function useRightInset(space: OverlaySpace, occludes: boolean): number {
  return useWindowLayoutStore(({ input, layout: { pane, nativePane } }) =>
    overlayRightInset({
      pane,
      nativeMode: nativePane.mode,
      scale: input?.viewport.scale ?? 1,
      space,
      occludes,
    }),
  );
}
