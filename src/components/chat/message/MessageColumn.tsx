import type { ReactNode } from 'react';
import { Platform, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';

/** The centred column, no wider than reads well, in which every row of a transcript stands. */
export function MessageColumn({ children }: { children: ReactNode }) {
  return (
    <View style={styles.row} renderToHardwareTextureAndroid={Platform.OS === 'android'}>
      <View style={styles.column}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center' },
  column: { flexGrow: 1, flexBasis: 0, minWidth: 0, maxWidth: ui.content.reading },
});
