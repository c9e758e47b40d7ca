import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Text } from '@/components/ui/Text';
import { useFirstScreenWaits } from '@/hooks/useFirstScreenWaits';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

/** Shown while a sign-in completes, when the user has nothing more to do. */
export function SignInProgress() {
  useFirstScreenWaits();
  return (
    <View style={styles.progress} role="status" testID="sign-in-progress">
      <ActivityIndicator />
      <Text style={styles.text}>{t('i18nAuth.finishingLogin')}</Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  progress: { alignItems: 'center', gap: ui.space[3], padding: ui.space[6] },
  text: { ...ui.type.body, color: theme.colors.textSecondary },
}));
