import { Modal } from 'react-native';
import type { WindowLayerProps } from './WindowLayer';

export type { WindowLayerProps };

export function WindowLayer({ visible, onRequestClose, animation = 'none', children }: WindowLayerProps) {
  return (
    <Modal
      visible={visible}
      transparent
      animationType={animation}
      statusBarTranslucent
      navigationBarTranslucent
      // Left out, iOS turns the window upright.
      supportedOrientations={['portrait', 'portrait-upside-down', 'landscape-left', 'landscape-right']}
      onRequestClose={onRequestClose}
    >
      {children}
    </Modal>
  );
}
