/**
 * How overlays and the desktop's browser pane share the window. The pane is a native view that the host draws over the
 * app: an overlay keeps left of it, or the host freezes or hides it meanwhile.
 */
import { isWindowOverlay, type OverlayKind, type WindowLayout } from '../layout/computeLayout';

/** In the order in which a host's modes are listed. */
export const OCCLUSION_MODES = ['live', 'frozen', 'hidden'] as const;
export type OcclusionMode = (typeof OCCLUSION_MODES)[number];

type NativePaneMode = WindowLayout['nativePane']['mode'];

/**
 * "portal": drawn at the root of the window, with insets in window units. "tree": drawn inside the shell, with insets in
 * layout units.
 */
export type OverlaySpace = 'portal' | 'tree';

/** What the host does with a covered pane; null when it can do nothing. */
export function occlusionModeFor(modes: readonly OcclusionMode[]): 'frozen' | 'hidden' | null {
  if (modes.includes('frozen')) return 'frozen';
  return modes.includes('hidden') ? 'hidden' : null;
}

export function desiredOcclusion(
  nativeMode: NativePaneMode,
  modes: readonly OcclusionMode[],
): OcclusionMode | null {
  const covered = occlusionModeFor(modes);
  return covered && nativeMode !== 'frozen' ? 'live' : covered;
}

export function occludesPane(kind: OverlayKind, modes: readonly OcclusionMode[]): boolean {
  return isWindowOverlay(kind) && occlusionModeFor(modes) !== null;
}

/** How far an overlay's right edge stays from the right edge of its space. A negative inset reaches past it. */
export function overlayRightInset({
  pane,
  nativeMode,
  scale,
  space,
  occludes,
}: {
  pane: Pick<WindowLayout['pane'], 'visible' | 'reservesColumn' | 'width'>;
  nativeMode: NativePaneMode;
  scale: number;
  space: OverlaySpace;
  occludes: boolean;
}): number {
  if (!pane.visible || nativeMode === 'parked' || pane.width <= 0) return 0;
  if (space === 'portal') return occludes ? 0 : toWindowPx(pane.width, scale);
  // The tree ends where the pane's own column begins.
  if (occludes) return pane.reservesColumn ? -pane.width : 0;
  return pane.reservesColumn ? 0 : pane.width;
}

export function toWindowPx(value: number, scale: number): number {
  return value * (scale > 0 ? scale : 1);
}
