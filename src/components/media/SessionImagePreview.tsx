/** Shows the one image that was pressed, over the whole window. It does not page through the others, zoom or save yet. */

import { Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { movingPart } from '@/components/ui/layer/movingPart';
import { WindowLayer } from '@/components/ui/layer/WindowLayer';
import { useOverlayPlacement } from '@/components/ui/occlusion/useOverlayPlacement';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import type { GalleryItem } from './galleryModel';
import { RemoteImage } from './RemoteImage';
import { usePreviewOriginal } from './usePreviewOriginal';

export type SessionImagePreviewProps = {
  sessionId: string;
  /** Of the pressed image, among those of the session or else among `fallbackItems`. */
  startKey?: string;
  fallbackItems?: readonly GalleryItem[];
  uri: string;
  loadOriginal?: () => Promise<string>;
  onClose: () => void;
};

/** Pictures stand on black in every theme. */
const BACKDROP = '#000000';
const ON_BACKDROP = '#ffffff';
/** Readable over any picture. */
const CHROME = { borderWidth: 1, borderColor: 'rgba(255,255,255,0.3)', backgroundColor: 'rgba(0,0,0,0.55)' };

const ORIGINAL_LABELS = {
  available: 'common.viewOriginalImage',
  loading: 'common.loadingOriginalImage',
  failed: 'common.viewOriginalImageRetry',
} as const;

export function SessionImagePreview({ uri: pressedUri, loadOriginal, onClose }: SessionImagePreviewProps) {
  const insets = useSafeAreaInsets();
  const { rightInset } = useOverlayPlacement('modal', { space: 'portal' });
  const { uri, state, viewOriginal } = usePreviewOriginal(pressedUri, loadOriginal);
  const safe = { marginTop: insets.top, marginBottom: insets.bottom, marginLeft: insets.left };

  return (
    <WindowLayer visible animation="fade" onRequestClose={onClose}>
      <View testID="image-preview" {...movingPart('fade')} style={styles.backdrop}>
        <View style={[styles.content, safe, { marginRight: insets.right + rightInset }]}>
          <Pressable aria-hidden tabIndex={-1} onPress={onClose} style={styles.stage}>
            <RemoteImage uri={uri} resizeMode="contain" style={styles.image} />
          </Pressable>
          <PlainPressable
            testID="image-preview-close"
            aria-label={t('modals.close')}
            hitSlop={ui.space[5]}
            onPress={onClose}
            style={styles.close}
          >
            <Icon name="close" size={20} color={ON_BACKDROP} />
          </PlainPressable>
          {state !== 'none' && state !== 'loaded' && (
            <PlainPressable
              testID="image-preview-original"
              aria-busy={state === 'loading'}
              hitSlop={ui.space[3]}
              onPress={viewOriginal}
              style={styles.original}
            >
              <Text style={styles.originalLabel}>{t(ORIGINAL_LABELS[state])}</Text>
            </PlainPressable>
          )}
        </View>
      </View>
    </WindowLayer>
  );
}

const styles = StyleSheet.create({
  backdrop: { flex: 1, backgroundColor: BACKDROP },
  content: { flex: 1 },
  stage: { flex: 1, justifyContent: 'center' },
  image: { height: '85%' },
  close: {
    ...CHROME,
    position: 'absolute',
    // Under the caption buttons of a desktop window.
    top: ui.space[10],
    right: ui.space[5],
    width: ui.control.default,
    height: ui.control.default,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
  },
  original: {
    ...CHROME,
    position: 'absolute',
    bottom: ui.space[4],
    alignSelf: 'center',
    paddingVertical: ui.space[2],
    paddingHorizontal: ui.space[4],
    borderRadius: ui.radius.pill,
  },
  originalLabel: { ...ui.type.label, color: ON_BACKDROP },
});
