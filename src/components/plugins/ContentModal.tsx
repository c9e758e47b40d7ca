/** The large dialog in which pages and websites are shown. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { useWindowValue } from '@/hooks/useWindowValue';
import { ui } from '@/theme/sizeTokens';

const WIDTH_SHARE = 0.92;
const WIDTH_MAX = 1100;
const HEIGHT_SHARE = 0.88;
const HEIGHT_MAX = 900;

type ContentModalProps = {
  onClose: () => void;
  title: string;
  /** Fills the space below the header. */
  children: ReactNode;
};

export function ContentModal({ onClose, title, children }: ContentModalProps) {
  const width = useWindowValue((window) => Math.min(window.width * WIDTH_SHARE, WIDTH_MAX));
  const height = useWindowValue((window) => Math.min(window.height * HEIGHT_SHARE, HEIGHT_MAX));
  return (
    <AppModal
      visible
      onClose={onClose}
      variant="center"
      // The dialog's margins count as part of its width.
      width={width + 2 * ui.space[4]}
      cardStyle={{ height }}
    >
      <AppModalHeader title={title} onClose={onClose} />
      <View style={styles.body}>{children}</View>
    </AppModal>
  );
}

const styles = StyleSheet.create({ body: { flex: 1, minHeight: 0 } });
