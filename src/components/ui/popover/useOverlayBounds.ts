import { useWindowDimensions } from 'react-native';
import { type LayoutRect, type OverlayKind, overlayFrameFor } from '../layout/computeLayout';
import { useWindowLayoutStore } from '../layout/windowLayoutStore';
import { resolveBounds } from './overlayGeometry';

export type OverlayBounds = {
  /** Whether the shell has been measured. Until then, an overlay may use the whole window. */
  measured: boolean;
  /** In window pixels, as is `window`. */
  frame: LayoutRect;
  window: { width: number; height: number };
  layoutFrame: LayoutRect;
  layoutWindow: { width: number; height: number };
  /** Window pixels for each layout unit. */
  scale: number;
};

/** Returns the area in which an overlay of this kind may currently lie. */
export function useOverlayBounds(kind: OverlayKind = 'popover'): OverlayBounds {
  const { width, height } = useWindowDimensions();
  const layout = useWindowLayoutStore((state) => state.layout);
  const scale = useWindowLayoutStore(({ input }) => positive(input?.viewport.scale));
  const measured = layout.shell.width > 0;
  const window = { width, height };
  const estimate = { width: width / scale, height: height / scale };
  const layoutFrame = overlayFrameFor(layout, kind);
  return {
    measured,
    frame: resolveBounds(layoutFrame, layout.shell.width, scale, { x: 0, y: 0, ...window }),
    window,
    layoutFrame: measured ? layoutFrame : { x: 0, y: 0, ...estimate },
    layoutWindow: measured ? layout.shell : estimate,
    scale,
  };
}

function positive(scale: number | undefined): number {
  return scale && scale > 0 ? scale : 1;
}
