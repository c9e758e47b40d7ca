import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { type CustomFrameProps, customFrameOf } from './customFrames';

/** A dialog whose content is the caller's own component. */
export function CustomModal({ config, onClose }: CustomFrameProps) {
  const Frame = customFrameOf(config.component);
  if (Frame) return <Frame config={config} onClose={onClose} />;
  return (
    <BaseModal visible onClose={onClose}>
      {config.draw(onClose)}
    </BaseModal>
  );
}

const stay = () => {};

/** A centred dialog without a card: its children draw their own. */
export function BaseModal({
  visible,
  onClose,
  children,
  closeOnBackdrop = true,
}: {
  visible: boolean;
  onClose?: () => void;
  children: ReactNode;
  closeOnBackdrop?: boolean;
}) {
  return (
    <AppModal
      visible={visible}
      variant="center"
      chrome={false}
      cardStyle={styles.frame}
      onClose={onClose ?? stay}
      dismissOnBackdrop={closeOnBackdrop && onClose !== undefined}
    >
      <View style={styles.content}>{children}</View>
    </AppModal>
  );
}

const styles = StyleSheet.create({
  // In a low window a card shrinks, and what it holds scrolls.
  frame: { flexShrink: 1, minHeight: 0, maxHeight: '90%' },
  content: { flexShrink: 1, minHeight: 0, width: '100%', alignItems: 'center' },
});
