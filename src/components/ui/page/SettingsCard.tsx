import { View, type ViewProps } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';

/** A card for content other than rows, in the look of `ItemGroup`. */
export function SettingsCard({ style, ...rest }: ViewProps) {
  return <View {...rest} style={[styles.card, style]} />;
}

const styles = StyleSheet.create((theme) => ({
  card: {
    gap: ui.space[2],
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.groupped.card,
  },
}));
