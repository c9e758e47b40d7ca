import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';

/** For an unobtrusive value at the end of a row, such as a time. */
export const rowValueStyles = StyleSheet.create((theme) => ({
  value: { ...ui.type.bodySmall, letterSpacing: 0, color: theme.colors.textSecondary },
}));
