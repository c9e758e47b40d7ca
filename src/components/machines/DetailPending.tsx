import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { DetailBackBar } from '@/components/ui/page/PageTopBar';
import { OtherMachineName } from './PageMachineName';

/** Details before their machine has answered: the app was opened with their URL. */
export function DetailPending({
  machineId,
  error,
  onRetry,
  onBack,
}: {
  machineId: string | undefined;
  error: unknown;
  onRetry: () => Promise<unknown>;
  onBack: () => void;
}) {
  return (
    <View style={styles.page} testID="detail-pending">
      <DetailBackBar onBack={onBack} testID="detail-pending-back" />
      <ContentColumn>
        <OtherMachineName machineId={machineId} />
      </ContentColumn>
      {error ? <LoadErrorState error={error} onRetry={onRetry} /> : <CenteredNotice />}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
}));
