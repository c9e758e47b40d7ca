/** Where the parts of a full-screen preview stand between the edges of the screen. */
import type { EdgeInsets } from 'react-native-safe-area-context';
import { ui } from '@/theme/sizeTokens';

/** Pictures stand on black in every theme. */
export const IMAGE_PREVIEW_BACKDROP = '#000000';

type SideInsets = Pick<EdgeInsets, 'left' | 'right'>;

/** The same room at both sides, so that a picture stands in the middle of a phone that lies on its side. */
export function imagePreviewNativeLayout(
  windowWidth: number,
  insets: SideInsets,
): { side: number; imageWidth: number } {
  const side = Math.max(0, insets.left, insets.right);
  return { side, imageWidth: Math.max(0, windowWidth - 2 * side) };
}

export function profileHeaderSides({ left, right }: SideInsets) {
  return { paddingLeft: ui.space[3] + left, paddingRight: ui.space[3] + right };
}

export function profileHeaderTop({ top }: Pick<EdgeInsets, 'top'>, keepsOwnRoom: boolean): number {
  const belowInset = top + ui.space[2];
  return keepsOwnRoom ? Math.max(ui.space[3], belowInset) : belowInset;
}
