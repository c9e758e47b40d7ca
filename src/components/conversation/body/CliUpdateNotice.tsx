/** Says that the command-line host of this conversation is too old. A press dismisses the notice. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { useLocalSetting } from '@/sync/store/settingsHooks';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { isVersionSupported } from '@/utils/versions';

/** False once the user has dismissed the notice for this version on this machine. */
export function useNeedsCliUpdate(metadata: Metadata | null): boolean {
  const acknowledged = useLocalSetting('acknowledgedCliVersions');
  const { version, machineId = '' } = metadata ?? {};
  return !!version && !isVersionSupported(version) && acknowledged[machineId] !== version;
}

export function CliUpdateNotice({ metadata }: { metadata: Metadata | null }) {
  const { warning } = useUnistyles().theme.colors.box;
  const acknowledge = () => {
    const { machineId, version } = metadata ?? {};
    if (!machineId || !version) return;
    const { localSettings, applyLocalSettings } = storage.getState();
    const acknowledgedCliVersions = { ...localSettings.acknowledgedCliVersions, [machineId]: version };
    applyLocalSettings({ acknowledgedCliVersions });
  };
  return (
    <View style={styles.place}>
      <PlainPressable onPress={acknowledge} style={styles.notice} testID="cli-update-notice">
        <Icon name="warning-outline" size={14} color={warning.text} />
        <Text numberOfLines={1} style={styles.text}>
          {t('sessionInfo.cliVersionOutdated')}
        </Text>
        <Icon name="close" size={14} color={warning.text} />
      </PlainPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  place: { alignItems: 'center', paddingVertical: ui.space[2] },
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    maxWidth: '90%',
    minHeight: ui.control.compact,
    paddingHorizontal: ui.space[3],
    borderWidth: 1,
    borderRadius: ui.radius.pill,
    borderColor: theme.colors.box.warning.border,
    backgroundColor: theme.colors.box.warning.background,
  },
  text: { ...ui.type.label, ...semiBoldText(), flexShrink: 1, color: theme.colors.ink.box.warning.text },
}));
