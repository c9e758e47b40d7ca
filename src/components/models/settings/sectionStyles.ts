/** Styles of the sections that configure a machine's models for certain tasks. */
import { StyleSheet } from 'react-native-unistyles';
import { touchGap } from '@/components/ui/hitArea';
import { ui } from '@/theme/sizeTokens';

const SMALL_BUTTON_GAP = touchGap(ui.control.compact, ui.space[2]);

export const sectionStyles = StyleSheet.create((theme) => ({
  note: { ...ui.type.secondary, color: theme.colors.textSecondary },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: SMALL_BUTTON_GAP },
  group: { gap: SMALL_BUTTON_GAP },
  form: { gap: ui.space[3] },
  save: { alignSelf: 'flex-start' },
}));
