/**
 * How overlays and the desktop's browser pane share the window. The host draws the pane as a native view
 * above the app, so an overlay either stays to the left of it, or the host freezes or hides the pane
 * meanwhile.
 */
import { isWindowOverlay, type OverlayKind, type WindowLayout } from '../layout/computeLayout';

/** The modes in the order in which a host lists them. */
export const OCCLUSION_MODES = ['live', 'frozen', 'hidden'] as const;
export type OcclusionMode = (typeof OCCLUSION_MODES)[number];

type NativePaneMode = WindowLayout['nativePane']['mode'];

/**
 * A "portal" overlay is drawn at the root of the window, with insets in window units. A "tree" overlay is
 * drawn inside the shell, with insets in layout units.
 */
export type OverlaySpace = 'portal' | 'tree';

/** Returns what the host does with a covered pane, or null if it can do nothing. */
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

/**
 * Returns the distance of an overlay's right edge from the right edge of its space. A negative inset reaches
 * past that edge.
 */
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
  // The shell's tree ends where the column of the pane begins.
  if (occludes) return pane.reservesColumn ? -pane.width : 0;
  return pane.reservesColumn ? 0 : pane.width;
}

export function toWindowPx(value: number, scale: number): number {
  return value * (scale > 0 ? scale : 1);
}
