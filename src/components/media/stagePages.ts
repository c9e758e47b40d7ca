/** The parts that the stages of browsers and phones share. */
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import type { GalleryStep } from './galleryModel';

export type GalleryPagerBridge = {
  index: number;
  /** Undefined until the neighbour has loaded. */
  prevUri?: string;
  nextUri?: string;
  canPrev: boolean;
  canNext: boolean;
  go: (delta: GalleryStep) => void;
};

export const PAGER_GAP = ui.space[6];

/** Each page keeps its position in the row of all pages, so that its view stays mounted during a swipe. */
export function stagePages(uri: string, pager: GalleryPagerBridge | undefined) {
  if (!pager) return [{ index: 0, uri }];
  const { index, prevUri, nextUri, canPrev, canNext } = pager;
  return [
    ...(canPrev ? [{ index: index - 1, uri: prevUri }] : []),
    { index, uri },
    ...(canNext ? [{ index: index + 1, uri: nextUri }] : []),
  ];
}

export const stageStyles = StyleSheet.create({
  // Otherwise the browser would scroll and zoom the whole page.
  surface: { flex: 1, overflow: 'hidden', _web: { touchAction: 'none', userSelect: 'none' } },
  fill: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
  page: { position: 'absolute', top: 0, bottom: 0, alignItems: 'center', justifyContent: 'center' },
});
