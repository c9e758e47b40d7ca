import { router } from 'expo-router';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { t } from '@/text';

/** Leads from a page that can only say that there is no machine to the home, which then shows the ways to one. */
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
