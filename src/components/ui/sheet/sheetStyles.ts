import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';

export const sheetStyles = StyleSheet.create({
  frame: { flex: 1, justifyContent: 'center' },
  atBottom: { justifyContent: 'flex-end' },
  fill: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
  sheet: { width: '100%' },
  card: { width: '100%', alignSelf: 'center', paddingHorizontal: ui.space[4] },
});
