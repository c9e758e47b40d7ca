/** Draws the current toast over the content column. The root layout mounts it once. */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { movingPart } from '../layer/movingPart';
import { useBannersBottom } from '../layout/bannersBottom';
import { toastFrameStyle } from '../popover/overlayGeometry';
import { useOverlayBounds } from '../popover/useOverlayBounds';
import { ToastCard } from './ToastCard';
import { ToastLayer } from './ToastLayer';
import { type Toast, useCurrentToast } from './toastPresenter';

export function ToastHost() {
  const toast = useCurrentToast();
  return <ToastLayer toast={toast}>{toast && <ToastFrame toast={toast} />}</ToastLayer>;
}

/** Draws the toast once more, in a layer that hides the first. */
export function LayerToast() {
  const toast = useCurrentToast();
  return toast && <ToastFrame toast={toast} />;
}

function ToastFrame({ toast }: { toast: Toast }) {
  const { measured, layoutFrame } = useOverlayBounds('toast');
  const insets = useSafeAreaInsets();
  const bannersBottom = useBannersBottom();
  const column = measured ? toastFrameStyle(layoutFrame) : { left: 0, right: 0 };
  const isBottom = toast.position === 'bottom';
  // A notice of a failure often comes while the connection is lost, and would cover the button that reconnects.
  const top = bannersBottom ? bannersBottom + ui.space[2] : insets.top > 0 ? insets.top + 56 : 64;
  const place = isBottom ? { bottom: insets.bottom + toast.bottom } : { top };
  return (
    <View key={toast.id} testID="toast-frame" pointerEvents="box-none" style={[styles.frame, column]}>
      <View
        {...movingPart(isBottom ? 'riseIn' : 'dropIn')}
        pointerEvents="box-none"
        style={[styles.toast, place]}
      >
        <ToastCard toast={toast} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { position: 'absolute', top: 0, bottom: 0 },
  toast: { position: 'absolute', left: 0, right: 0, alignItems: 'center' },
});
