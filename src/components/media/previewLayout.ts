/** Where the parts of a full-screen preview stand between the edges of the screen. */
import type { EdgeInsets } from 'react-native-safe-area-context';

/** Pictures stand on black in every theme. */
export const IMAGE_PREVIEW_BACKDROP = '#000000';

/** The same room at both sides, so that a picture stands in the middle of a phone that lies on its side. */
export function imagePreviewNativeLayout(
  windowWidth: number,
  insets: Pick<EdgeInsets, 'left' | 'right'>,
): { side: number; imageWidth: number } {
  const side = Math.max(0, insets.left, insets.right);
  return { side, imageWidth: Math.max(0, windowWidth - 2 * side) };
}
