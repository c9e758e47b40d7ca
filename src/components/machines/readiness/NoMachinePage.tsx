/** Replaces a page about a machine while the account has none, and offers ways to get one. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PageTopBar } from '@/components/ui/page/PageTopBar';
import { NoMachineOnboarding } from './NoMachineOnboarding';

export function NoMachinePage({ testID }: { testID: string }) {
  return (
    <View style={styles.page} testID={testID}>
      <PageTopBar />
      <NoMachineOnboarding />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
}));
