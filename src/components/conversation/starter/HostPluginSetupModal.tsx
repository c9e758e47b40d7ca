/** Guides the user through installing, enabling or connecting a host plugin, before its suggestion is used. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PluginAuthStatusRow } from '@/components/plugins/PluginAuthStatusRow';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { namedIcon } from '@/components/ui/icons/isIconName';
import { GlassCard } from '@/components/ui/modalCard/GlassCard';
import { PercentBar } from '@/components/ui/PercentBar';
import { Text } from '@/components/ui/Text';
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { PluginSetupStep } from './pluginSetup';
import { usePluginSetup } from './usePluginSetup';

export type HostPluginSetupModalProps = {
  machineId: string;
  plugin: HostPlugin;
  /** Explains what the plugin still needs. */
  message: string;
  onPluginReady: () => void;
  onClose: () => void;
};

export function HostPluginSetupModal({
  machineId,
  plugin,
  message,
  onPluginReady,
  onClose,
}: HostPluginSetupModalProps) {
  const { icon, color, name, description } = plugin;
  const setup = usePluginSetup({ machineId, plugin, message, onPluginReady, onClose });
  return (
    <GlassCard style={styles.card} testID="plugin-setup">
      <View style={styles.content}>
        <View style={styles.header}>
          <View style={[styles.tile, { backgroundColor: `${color}20` }]}>
            <Icon name={namedIcon(icon, 'cube-outline')} size={22} color={color} />
          </View>
          <View style={styles.words}>
            <Text role="heading" style={styles.name}>
              {name}
            </Text>
            <Text numberOfLines={2} style={styles.description}>
              {description}
            </Text>
          </View>
        </View>
        {!!setup.message && <Text style={styles.message}>{setup.message}</Text>}
        {setup.auth && (
          <PluginAuthStatusRow auth={setup.auth} installed={setup.isInstalled} enabled={setup.isEnabled} />
        )}
        {setup.progress !== null && <PercentBar percent={setup.progress} color={color} />}
        <View style={styles.buttons}>
          <Button
            label={t('common.cancel')}
            variant="secondary"
            size="compact"
            disabled={setup.isBusy}
            onPress={onClose}
          />
          <Button
            label={stepLabel(setup.step)}
            size="compact"
            loading={setup.isBusy}
            disabled={!setup.takeStep}
            onPress={() => setup.takeStep?.()}
            testID="plugin-setup-next"
          />
        </View>
      </View>
    </GlassCard>
  );
}

function stepLabel(step: PluginSetupStep): string {
  switch (step) {
    case 'install':
      return t('skills.pluginInstallAction');
    case 'unavailable':
      return t('skills.pluginInstallMissingPackage');
    case 'enable':
      return t('skills.enablePlugin');
    case 'connect-guided':
      return t('skills.pluginConnectGuided');
    case 'connect':
      return t('skills.pluginConnectTerminal');
    case 'continue':
      return t('common.continue');
  }
}

const styles = StyleSheet.create((theme) => ({
  card: { width: 400, maxWidth: '100%' },
  content: { gap: ui.space[4], padding: ui.space[5] },
  header: { flexDirection: 'row', gap: ui.space[3] },
  tile: {
    width: ui.control.input,
    height: ui.control.input,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
  },
  words: { flex: 1, minWidth: 0 },
  name: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  description: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  message: { ...ui.type.body, color: theme.colors.text },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: ui.space[2] },
}));
