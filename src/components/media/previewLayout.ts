/** The position of the controls in a full-screen preview, within the safe area. */
import type { EdgeInsets } from 'react-native-safe-area-context';

/** Pictures have a black background in every theme. */
export const IMAGE_PREVIEW_BACKDROP = '#000000';

/** The insets are equal on both sides, so that a picture is centred on a phone in landscape. */
export function imagePreviewNativeLayout(
  windowWidth: number,
  insets: Pick<EdgeInsets, 'left' | 'right'>,
): { side: number; imageWidth: number } {
  const side = Math.max(0, insets.left, insets.right);
  return { side, imageWidth: Math.max(0, windowWidth - 2 * side) };
}
