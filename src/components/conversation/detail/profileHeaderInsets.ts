/** The padding between the header of a conversation's details and the edges of the screen. */
import type { EdgeInsets } from 'react-native-safe-area-context';
import { ui } from '@/theme/sizeTokens';

export function profileHeaderSides({ left, right }: Pick<EdgeInsets, 'left' | 'right'>) {
  return { paddingLeft: ui.space[3] + left, paddingRight: ui.space[3] + right };
}

export function profileHeaderTop({ top }: Pick<EdgeInsets, 'top'>, keepsOwnRoom: boolean): number {
  const belowInset = top + ui.space[2];
  return keepsOwnRoom ? Math.max(ui.space[3], belowInset) : belowInset;
}
