/** The plugin's name and description, with the one control that fits its state. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { buttonLook } from '@/components/ui/buttonLook';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PillBadge } from '@/components/ui/PillBadge';
import { Switch } from '@/components/ui/Switch';
import { Text } from '@/components/ui/Text';
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';
import type { PluginUpdate } from '@/sync/hostPlugins/pluginDetailModel';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { PluginActions } from './usePluginActions';

type PluginHeaderProps = { plugin: HostPlugin; actions: PluginActions; onToggle: (enabled: boolean) => void };

export function PluginHeader(props: PluginHeaderProps) {
  const { name, description } = props.plugin;
  return (
    <View style={styles.header}>
      <View style={styles.words}>
        <Text accessibilityRole="header" style={styles.name}>
          {name}
        </Text>
        {!!description && <Text style={styles.description}>{description}</Text>}
      </View>
      <HeaderControl {...props} />
    </View>
  );
}

function HeaderControl({ plugin, actions, onToggle }: PluginHeaderProps) {
  const { id, name, essential, enabled } = plugin;
  const { colors } = useUnistyles().theme;
  const glyph = (icon: IconName) => (
    <Icon name={icon} size={18} color={buttonLook(colors, 'primary').label} />
  );
  const { control } = actions.model;
  switch (control.kind) {
    case 'unsupported':
      return <PillBadge label={t('skills.pluginUnsupported')} testID={`plugin-unsupported-${id}`} />;
    case 'install':
      return (
        <Button
          label={installLabel(control.update, actions.isInstalling ? actions.progress : null)}
          // Replaces the glyph: the button's own spinner would cover the percentage.
          leading={
            actions.isInstalling ? (
              <ActivityIndicator size="small" color={buttonLook(colors, 'primary').label} />
            ) : (
              glyph(control.update ? 'arrow-up-circle-outline' : 'download-outline')
            )
          }
          disabled={!actions.canAct || actions.isInstalling}
          onPress={actions.install}
          testID={`${control.update ? 'plugin-update' : 'plugin-install'}-${id}`}
        />
      );
    case 'set-up':
      return (
        <Button
          label={t(actions.isSettingUp ? 'skills.pluginInstalling' : 'skills.pluginInstallAndEnable')}
          leading={glyph('download-outline')}
          disabled={!actions.canAct}
          loading={actions.isSettingUp}
          onPress={actions.setUp}
          testID={`plugin-setup-${id}`}
        />
      );
    case 'switch':
      return (
        <Switch
          accessibilityLabel={name}
          value={essential || enabled}
          disabled={essential}
          onValueChange={onToggle}
          testID={`plugin-enable-${id}`}
        />
      );
  }
}

function installLabel(update: PluginUpdate | null, progress: number | null): string {
  if (progress !== null) return t('skills.pluginInstallingPackage', { progress });
  if (!update || update.platform === null) return t('skills.pluginInstallAction');
  const { version, platform } = update;
  return platform
    ? t('skills.pluginUpdatePackageVersion', { version, platform })
    : t('skills.pluginUpdateAction');
}

const styles = StyleSheet.create((theme) => ({
  header: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: ui.space[3],
  },
  words: { flexGrow: 1, flexShrink: 1, flexBasis: 240, minWidth: 0, gap: ui.space[1] },
  name: { ...ui.type.display, ...semiBoldText(), color: theme.colors.text },
  description: { ...ui.type.body, color: theme.colors.textSecondary },
}));
