import { Modal, Platform } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';
import type { WindowLayerProps } from './WindowLayer';

export type { WindowLayerProps };

export function WindowLayer({
  visible,
  onRequestClose,
  animation = 'none',
  aboveDialogs = false,
  children,
}: WindowLayerProps) {
  if (aboveDialogs && Platform.OS === 'ios') {
    return (
      visible && <FullWindowOverlay unstable_accessibilityContainerViewIsModal>{children}</FullWindowOverlay>
    );
  }
  return (
    <Modal
      visible={visible}
      transparent
      animationType={animation}
      statusBarTranslucent
      navigationBarTranslucent
      // Without this list, iOS turns the window to portrait.
      supportedOrientations={['portrait', 'portrait-upside-down', 'landscape-left', 'landscape-right']}
      onRequestClose={onRequestClose}
    >
      {children}
    </Modal>
  );
}
