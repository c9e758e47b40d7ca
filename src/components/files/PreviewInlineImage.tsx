import { createContext, use } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { GalleryStep } from '@/components/media/galleryModel';
import { ZoomableImageStage } from '@/components/media/ZoomableImageStage';

/** Reports swipes and zooming of a picture to the pager around it. */
export type PreviewImageSink = { go: (step: GalleryStep) => void; onZoomChange: (zoomed: boolean) => void };

export const PreviewImageSinkContext = createContext<PreviewImageSink | null>(null);

/** One picture, which can be zoomed. It fills its parent. */
export function PreviewInlineImage({ uri }: { uri: string }) {
  const sink = use(PreviewImageSinkContext);
  return (
    // The stage handles swipes itself: the pager must not count them a second time.
    <View style={styles.fill} onTouchStart={(event) => event.stopPropagation()}>
      <ZoomableImageStage
        uri={uri}
        resetKey={uri}
        onZoomChange={sink?.onZoomChange}
        onDiscreteSwipe={sink?.go}
        surfaceTestID="file-preview-image-surface"
        zoomTestID="file-preview-image-zoom"
        imageTestID="file-preview-image"
      />
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1, minHeight: 0 } });
