import { useEffect, useLayoutEffect } from 'react';
import { Keyboard, Modal, Platform } from 'react-native';
import Animated, { FadeIn, SlideInDown } from 'react-native-reanimated';
import { FullWindowOverlay } from 'react-native-screens';
import { announce } from '@/platform/announce';
import { useRegisterOverlay } from '../sheet/overlayStore';
import { LayerToast } from '../toast/ToastHost';
import type { WindowLayerProps } from './WindowLayer';

export type { WindowLayerProps };

const ENTRANCES = { none: undefined, fade: FadeIn.duration(200), slide: SlideInDown.duration(300) };
const FILL = { flex: 1 } as const;

/**
 * An iPhone presents no second `Modal` while another is open or just leaving, and never tries again. There, layers lie in
 * overlays, of which any number can be open.
 */
export function WindowLayer({
  visible,
  onRequestClose,
  animation = 'none',
  label,
  hasWords = false,
  children,
}: WindowLayerProps) {
  useRegisterOverlay(visible);
  useEffect(() => {
    if (visible && label) announce(label);
  }, [visible, label]);
  if (Platform.OS === 'ios') {
    return (
      visible && (
        <FullWindowOverlay unstable_accessibilityContainerViewIsModal>
          <KeyboardOfPage />
          <Animated.View entering={ENTRANCES[animation]} onAccessibilityEscape={onRequestClose} style={FILL}>
            {children}
            <LayerToast />
          </Animated.View>
        </FullWindowOverlay>
      )
    );
  }
  return (
    <Modal
      visible={visible}
      transparent
      animationType={animation}
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={hasWords ? undefined : onRequestClose}
    >
      {children}
      <LayerToast />
    </Modal>
  );
}

/** Closes the keyboard, which would cover the layer. It comes first, so that a field of the layer may then open it again. */
function KeyboardOfPage() {
  useLayoutEffect(() => Keyboard.dismiss(), []);
  return null;
}
