import { router } from 'expo-router';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { t } from '@/text';

/** For pages that have nothing to show without a machine. It leads to the home, which then offers ways to get one. */
export function AddMachineButton() {
  return (
    <Button
      variant="secondary"
      label={t('i18nSession.addMachine')}
      onPress={() => router.dismissTo('/')}
      style={styles.button}
      testID="add-machine"
    />
  );
}

const styles = StyleSheet.create({ button: { alignSelf: 'flex-start' } });
