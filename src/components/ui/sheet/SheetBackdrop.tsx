import { Pressable } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { t } from '@/text';
import { movingPart } from '../layer/movingPart';

export function SheetBackdrop({ testID, onPress }: { testID: string; onPress?: () => void }) {
  return (
    <Pressable
      {...movingPart('fade')}
      accessibilityRole="button"
      accessibilityLabel={t('modals.closeDialog')}
      // The keyboard uses Escape instead.
      tabIndex={-1}
      onPress={onPress}
      testID={testID}
      style={styles.backdrop}
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  backdrop: { flex: 1, backgroundColor: theme.colors.overlay.scrim },
}));
