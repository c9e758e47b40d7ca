/** Shows a picture in the whole window, by itself or as a page of a gallery. */
import { useState } from 'react';
import { View } from 'react-native';
import type { EdgeInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { movingPart } from '@/components/ui/layer/movingPart';
import { WindowLayer } from '@/components/ui/layer/WindowLayer';
import { useOverlayPlacement } from '@/components/ui/occlusion/useOverlayPlacement';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useWindowControlInsets } from '@/components/ui/window/windowControlInsets';
import { useWindowValue } from '@/hooks/useWindowValue';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { ChromeButton, overlayFocus, useChromeLook } from './chromeLook';
import { GalleryNavChrome } from './GalleryNavChrome';
import { ModalSafeArea } from './ModalSafeArea';
import { IMAGE_PREVIEW_BACKDROP, imagePreviewNativeLayout } from './previewLayout';
import type { GalleryCursor } from './useGalleryCursor';
import { useGalleryKeyboard } from './useGalleryKeyboard';
import { type OriginalState, usePreviewOriginal } from './usePreviewOriginal';
import { useSaveMedia } from './useSaveMedia';
import { ZoomableImageStage } from './ZoomableImageStage';

export type ImagePreviewModalProps = {
  /** What the picture is called, for screen readers. */
  label: string;
  /** Empty while there is no picture yet. */
  uri: string;
  /** Loads a larger version, if there is one. */
  loadOriginal?: () => Promise<string>;
  loading?: boolean;
  visible: boolean;
  onClose: () => void;
  gallery?: GalleryCursor;
  /** The name under which the picture is saved. */
  fileName?: string;
};

const STAGE_HEIGHT_RATIO = 0.85;

const ORIGINAL_LABELS = {
  available: 'common.viewOriginalImage',
  loading: 'common.loadingOriginalImage',
  failed: 'common.viewOriginalImageRetry',
} as const;

export function ImagePreviewModal({ visible, ...preview }: ImagePreviewModalProps) {
  return visible ? <OpenPreview {...preview} /> : null;
}

function OpenPreview({ label, ...preview }: Omit<ImagePreviewModalProps, 'visible'>) {
  const { rightInset } = useOverlayPlacement('modal', { space: 'portal' });
  useGalleryKeyboard(preview.gallery ?? null, true);
  return (
    <WindowLayer visible animation="fade" label={label} onRequestClose={preview.onClose}>
      <View
        testID="image-preview"
        {...movingPart('fade')}
        style={[styles.backdrop, { marginRight: rightInset }]}
      >
        <ModalSafeArea>
          {(insets) => <PreviewContent {...preview} insets={insets} rightInset={rightInset} />}
        </ModalSafeArea>
      </View>
    </WindowLayer>
  );
}

type PreviewContentProps = Omit<ImagePreviewModalProps, 'visible' | 'label'> & {
  insets: EdgeInsets;
  rightInset: number;
};

function PreviewContent({
  uri: firstUri,
  loadOriginal,
  loading = false,
  onClose,
  gallery,
  fileName,
  insets,
  rightInset,
}: PreviewContentProps) {
  const windowWidth = useWindowValue(({ width }) => width) - rightInset;
  const windowHeight = useWindowValue(({ height }) => height);
  const controls = useWindowControlInsets({ atWindowLeft: true, atWindowRight: rightInset === 0 });
  const { uri, state, viewOriginal, ensureOriginal } = usePreviewOriginal(firstUri, loadOriginal);
  const { saving, save } = useSaveMedia(uri, fileName, loadOriginal && ensureOriginal);
  const [zoomed, setZoomed] = useState(false);
  const { side, imageWidth } = imagePreviewNativeLayout(windowWidth, insets);
  const pages = gallery && gallery.count > 1 ? gallery : undefined;

  return (
    <View
      style={[styles.content, { marginTop: insets.top, marginBottom: insets.bottom, marginHorizontal: side }]}
    >
      <ZoomableImageStage
        uri={uri}
        box={{ width: imageWidth, height: windowHeight * STAGE_HEIGHT_RATIO }}
        pager={pages}
        onSingleTapAtFit={onClose}
        onLongPress={save}
        onZoomChange={setZoomed}
        surfaceTestID="image-preview-stage"
        zoomTestID="image-preview-zoom"
        imageTestID="image-preview-image"
      />
      {loading && (
        <View style={[styles.middle, styles.veil]}>
          <ActivityIndicator size="small" color="#ffffff" />
        </View>
      )}
      {gallery?.currentFailed && !uri && (
        <View style={styles.middle}>
          <Text style={styles.faint}>{t('i18nSession.failedLoad')}</Text>
        </View>
      )}
      {gallery && (
        <GalleryNavChrome
          nav={gallery}
          tone="overlay"
          chromeTop={ui.space[4]}
          counterLeading={ui.space[5] + controls.paddingLeft}
        />
      )}
      <View style={[styles.actions, { right: ui.space[5] + controls.paddingRight }]}>
        <ChromeButton
          testID="image-preview-save"
          icon={saving ? 'hourglass-outline' : 'download-outline'}
          label={t('common.saveImage')}
          disabled={saving || !uri}
          hitSlop={ui.space[5]}
          onPress={save}
        />
        <ChromeButton
          testID="image-preview-close"
          icon="close"
          label={t('modals.close')}
          hitSlop={ui.space[5]}
          onPress={onClose}
        />
      </View>
      <ViewOriginalButton state={state} onPress={viewOriginal} />
      {!zoomed && (
        <Text style={[styles.faint, styles.hint]}>
          {t(isDesktopWeb() ? 'images.zoomHint' : 'common.longPressToSave')}
        </Text>
      )}
    </View>
  );
}

function ViewOriginalButton({ state, onPress }: { state: OriginalState; onPress: () => void }) {
  const { color, label } = useChromeLook('overlay');
  if (state === 'none' || state === 'loaded') return null;
  return (
    <View pointerEvents="box-none" style={styles.originalLine}>
      <PlainPressable
        testID="image-preview-original"
        aria-busy={state === 'loading'}
        disabled={state === 'loading'}
        hitSlop={ui.space[3]}
        onPress={onPress}
        style={[label, styles.original, overlayFocus.ring]}
      >
        <Text style={[styles.originalLabel, { color }]}>{t(ORIGINAL_LABELS[state])}</Text>
      </PlainPressable>
    </View>
  );
}

const styles = StyleSheet.create({
  backdrop: { flex: 1, backgroundColor: IMAGE_PREVIEW_BACKDROP },
  content: { flex: 1, overflow: 'hidden' },
  middle: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  veil: { backgroundColor: 'rgba(0,0,0,0.35)' },
  faint: { ...ui.type.caption, color: 'rgba(255,255,255,0.65)' },
  actions: { position: 'absolute', top: ui.space[2], flexDirection: 'row', gap: ui.space[3] },
  originalLine: {
    position: 'absolute',
    right: 0,
    bottom: 52,
    left: 0,
    alignItems: 'center',
  },
  original: {
    paddingVertical: ui.space[2],
    paddingHorizontal: ui.space[4],
    borderRadius: ui.radius.pill,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.3)',
  },
  originalLabel: { ...ui.type.label },
  hint: {
    position: 'absolute',
    right: 0,
    bottom: ui.space[6],
    left: 0,
    textAlign: 'center',
    pointerEvents: 'none',
  },
});
