import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useMachine } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { machineName } from '@/utils/machineName';

/** Says that the messages below may not be the newest. */
export function RelayErrorBanner({
  relayError,
  machineId,
  onRetry,
}: {
  relayError: string | null;
  machineId: string | undefined;
  onRetry: () => void;
}) {
  const { warning } = useUnistyles().theme.colors.box;
  const machine = useMachine(machineId);
  const isOffline = relayError === 'machine_offline';
  const text = isOffline
    ? t('i18nWobba.machineOffline', { name: machine ? machineName(machine) : t('i18nWobba.machine') })
    : t(relayError === 'request_timeout' ? 'i18nWobba.messageLoadTimeout' : 'i18nWobba.messageLoadFailed');
  return (
    <View role="alert" style={styles.banner} testID="relay-error">
      <ContentColumn padded={false} style={styles.row}>
        <Icon
          name={isOffline ? 'cloud-offline-outline' : 'alert-circle-outline'}
          size={16}
          color={warning.text}
        />
        <Text style={styles.text}>{text}</Text>
        {!isOffline && (
          <PlainPressable hitSlop={ui.space[2]} onPress={onRetry}>
            <Text style={styles.retry}>{t('i18nWobba.retry')}</Text>
          </PlainPressable>
        )}
      </ContentColumn>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  banner: { paddingVertical: ui.space[2], backgroundColor: theme.colors.box.warning.background },
  row: { paddingHorizontal: ui.space[4], flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  text: { ...ui.type.label, flex: 1, color: theme.colors.text },
  retry: { ...ui.type.label, textDecorationLine: 'underline', color: theme.colors.text },
}));
