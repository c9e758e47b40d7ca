/** Tells that the command-line host which runs this conversation is too old. A press takes note of it. */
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

/** `acknowledged` holds the version that the user has taken note of, by machine id. */
function needsCliUpdate(
  { version, machineId = '' }: Pick<Metadata, 'version' | 'machineId'>,
  acknowledged: Readonly<Record<string, string>>,
): boolean {
  return !!version && !isVersionSupported(version) && acknowledged[machineId] !== version;
}

export function CliUpdateNotice({ metadata, top }: { metadata: Metadata; top: number }) {
  const { warning } = useUnistyles().theme.colors.box;
  const acknowledged = useLocalSetting('acknowledgedCliVersions');
  if (!needsCliUpdate(metadata, acknowledged)) return null;

  const acknowledge = () => {
    const { machineId, version } = metadata;
    if (!machineId || !version) return;
    storage
      .getState()
      .applyLocalSettings({ acknowledgedCliVersions: { ...acknowledged, [machineId]: version } });
  };
  return (
    <View style={[styles.place, { top: top + ui.space[2] }]}>
      <PlainPressable onPress={acknowledge} style={styles.notice} testID="cli-update-notice">
        <View style={styles.tint} />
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
  place: {
    position: 'absolute',
    left: 0,
    right: 0,
    zIndex: 20,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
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
    backgroundColor: theme.colors.surface,
    overflow: 'hidden',
  },
  // It lets through what lies behind.
  tint: { ...StyleSheet.absoluteFillObject, backgroundColor: theme.colors.box.warning.background },
  text: { ...ui.type.label, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
}));
