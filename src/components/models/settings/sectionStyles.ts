/** The looks of the sections in which a machine's models for certain tasks are set. */
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';

export const sectionStyles = StyleSheet.create((theme) => ({
  note: { ...ui.type.secondary, color: theme.colors.textSecondary },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[2] },
  group: { gap: ui.space[2] },
  form: { gap: ui.space[3] },
  save: { alignSelf: 'flex-start' },
}));
