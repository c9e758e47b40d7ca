/*
 * Lays a message's images out as one sideways row and mounts a real image only for cells in or
 * next to the visible part; the others hold placeholders, so cells keep their place and the row
 * its width. Each scroll event stores the exact position in a ref, and state follows only when the
 * mounted range or a page button would change. Until the first layout gives the viewport's width,
 * all cells are placeholders. The page buttons scroll through the ref to the scroller, and the
 * resulting scroll events take the same path as a swipe.
 */
import { useRef, useState } from 'react';
import { ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { type GalleryItem, galleryImageName } from '@/components/media/galleryModel';
import { imageRowEdges, imageRowWindow } from '@/components/media/imageRowWindow';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { ChatImage } from './ChatImage';
import { CHAT_IMAGE_CELL, ImagePlaceholder } from './ImageCell';
import type { OpenImagePreview } from './imagePreview';

export type ChatImageRowProps = {
  entries: readonly GalleryItem[];
  sessionId: string;
  onPress: OpenImagePreview;
  style?: StyleProp<ViewStyle>;
};

const GAP = ui.space[2];
const SCROLL_REPORT_MS = 32;

/** Thumbnails side by side. Only the visible ones and their two neighbours load an image. */
export function ChatImageRow({ entries, sessionId, onPress, style }: ChatImageRowProps) {
  const scroller = useRef<ScrollView>(null);
  // The exact position, kept without rendering. The `offset` state may lag behind it, so paging
  // and layout read this one.
  const scrolledTo = useRef(0);
  const [viewport, setViewport] = useState(0);
  /** Updated only when scrolling changes what is rendered. */
  const [offset, setOffset] = useState(0);
  const count = entries.length;
  // Has to stay below the hooks, which must run in the same order in every render.
  if (count === 0) return null;

  // There is one gap fewer than cells: three cells have two gaps. It is also the row's width, up
  // to that of its parent, so a short row ends with its last image.
  const contentWidth = count * (CHAT_IMAGE_CELL + GAP) - GAP;
  // Used for the rendered position and for a new one, so that `follow` compares like with like.
  const sightAt = (at: number) => ({
    ...imageRowWindow({ count, offset: at, viewport, cell: CHAT_IMAGE_CELL, gap: GAP }),
    ...imageRowEdges(at, viewport, contentWidth),
  });
  const { first = 0, last = 0, left, right } = sightAt(offset);

  // Compares with what was last rendered. Moving a few pixels within the same cells changes none
  // of the four values and renders nothing.
  const follow = (at: number) => {
    scrolledTo.current = at;
    const next = sightAt(at);
    if (next.first !== first || next.last !== last || next.left !== left || next.right !== right)
      setOffset(at);
  };
  // Pages by the viewport less one cell, so that a cell from the edge stays in view: a viewport
  // four cells wide moves by three. In a narrow one the step is still a whole cell.
  const page = (direction: 1 | -1) => {
    const to = scrolledTo.current + direction * Math.max(CHAT_IMAGE_CELL, viewport - CHAT_IMAGE_CELL);
    // The inner limit is the last scroll position. It is negative when the content is narrower
    // than the viewport, so the limit of 0 has to be applied last.
    scroller.current?.scrollTo({ x: Math.max(0, Math.min(contentWidth - viewport, to)), animated: true });
  };
  // A mouse has no way to scroll sideways.
  const hasButtons = viewport > 0 && isDesktopWeb();

  return (
    <View testID="chat-image-row" style={[styles.row, { width: contentWidth }, style]}>
      <ScrollView
        ref={scroller}
        horizontal
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={SCROLL_REPORT_MS}
        onScroll={({ nativeEvent }) => follow(nativeEvent.contentOffset.x)}
        onLayout={({ nativeEvent: { layout } }) => {
          // A width of 0 is ignored, so a viewport once known is not lost. The offset is then
          // brought up to date, as the new width may show other cells.
          if (layout.width > 0) setViewport(layout.width);
          setOffset(scrolledTo.current);
        }}
        contentContainerStyle={styles.cells}
      >
        {entries.map(({ key, image }, index) => (
          <View key={key} style={styles.cell}>
            {viewport > 0 && index >= first && index <= last ? (
              <ChatImage
                image={image}
                name={galleryImageName(image, index, count)}
                sessionId={sessionId}
                galleryKey={key}
                onPress={onPress}
              />
            ) : (
              <ImagePlaceholder />
            )}
          </View>
        ))}
      </ScrollView>
      {hasButtons && left && <PageButton back onPress={() => page(-1)} />}
      {hasButtons && right && <PageButton onPress={() => page(1)} />}
    </View>
  );
}

/**
 * Without `back`, the button pages forward.
 */
function PageButton({ back, onPress }: { back?: boolean; onPress: () => void }) {
  return (
    <PlainPressable
      aria-label={back ? t('common.previousImage') : t('common.nextImage')}
      onPress={onPress}
      style={[styles.button, back ? styles.back : styles.forward]}
    >
      <Icon name={back ? 'chevron-back' : 'chevron-forward'} size={18} color="#ffffff" />
    </PlainPressable>
  );
}

/**
 * `cells` must use the same `GAP` as the width and window calculations, or the wrong cells would
 * load. The buttons lie over the images, and their `top` centres them on a cell's height.
 */
const styles = StyleSheet.create({
  row: { maxWidth: '100%' },
  cells: { gap: GAP },
  cell: { width: CHAT_IMAGE_CELL, height: CHAT_IMAGE_CELL },
  button: {
    position: 'absolute',
    top: (CHAT_IMAGE_CELL - ui.control.compact) / 2,
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
  back: { left: ui.space[1] },
  forward: { right: ui.space[1] },
});
