/** Replaces a page about a machine while the account has none, and offers ways to get one. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { PageTitleBlock } from '@/components/ui/page/PageTitleBlock';
import { PageTopBar } from '@/components/ui/page/PageTopBar';
import { NoMachineOnboarding } from './NoMachineOnboarding';

export function NoMachinePage({
  title,
  purpose,
  testID,
}: {
  title?: string;
  /** What the page will be good for. */
  purpose?: string;
  testID: string;
}) {
  return (
    <View style={styles.page} testID={testID}>
      <PageTopBar />
      {!!title && (
        <ContentColumn variant="wide">
          <PageTitleBlock title={title} subtitle={purpose} />
        </ContentColumn>
      )}
      <NoMachineOnboarding />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
}));
