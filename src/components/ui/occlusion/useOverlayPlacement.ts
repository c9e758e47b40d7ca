/** Keeps overlays and side panels clear of the desktop's browser pane. */
import { useEffect } from 'react';
import type { OverlayKind } from '../layout/computeLayout';
import { useOverlayRegistration } from '../layout/windowLayoutHooks';
import { useWindowLayoutStore } from '../layout/windowLayoutStore';
import { type OverlaySpace, occludesPane, overlayRightInset } from './occlusionPolicy';
import { startPaneOcclusionBridge } from './paneOcclusionBridge';
import { paneOcclusionModes } from './paneOcclusionHost';

/** The overlay's right edge belongs `rightInset` from the right edge of its space; `occluded`: the pane makes way for it. */
export function useOverlayPlacement(
  kind: OverlayKind,
  { space, active = true }: { space: OverlaySpace; active?: boolean },
): { rightInset: number; occluded: boolean } {
  // The compiler would remember what the host could do at the first drawing, and that is before it has answered.
  'use no memo';
  useOverlayRegistration(kind, active);
  // Behind the registration and of the same kind: so it ends behind it too, and the pane is made live before.
  useEffect(startPaneOcclusionBridge, []);

  const occluded = occludesPane(kind, paneOcclusionModes());
  return { rightInset: useRightInset(space, occluded), occluded };
}

/** How far content inside the shell, such as a side panel, keeps left of a pane that lies over the main column. */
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
