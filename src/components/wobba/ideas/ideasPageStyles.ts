import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';

export const ideasPageStyles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  owner: { marginBottom: ui.space[4] },
}));
