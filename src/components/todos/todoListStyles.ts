import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';

export const todoListStyles = StyleSheet.create({
  list: { width: '100%' },
  row: {
    position: 'absolute',
    top: 0,
    left: ui.space[2],
    right: ui.space[2],
    // A long press would otherwise select the row's text.
    userSelect: 'none',
  },
});
