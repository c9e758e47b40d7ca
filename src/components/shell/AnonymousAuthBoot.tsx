/** Shown while the app starts with this device's own host, without an account. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

export function AnonymousAuthBoot({ message }: { message?: string }) {
  return (
    <View style={styles.page}>
      <ActivityIndicator size="small" />
      <Text style={styles.message}>{message ?? t('i18nAuth.preparingLocal')}</Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: ui.space[3], padding: ui.space[6] },
  message: { ...ui.type.secondary, color: theme.colors.textSecondary, textAlign: 'center' },
}));
