/** One plugin in the list, with the one control that fits its state. */
import { useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { buttonLook } from '@/components/ui/buttonLook';
import { CATALOGUE_ICON_SIZE, CatalogueRow } from '@/components/ui/CatalogueRow';
import { Icon } from '@/components/ui/icons/Icon';
import { PillBadge } from '@/components/ui/PillBadge';
import { Switch } from '@/components/ui/Switch';
import { hostPluginHasPackageUpdate } from '@/sync/hostPlugins/artifacts';
import { hostPluginOrigin } from '@/sync/hostPlugins/builtinHostPlugins';
import { type HostPlugin, hostPluginIsUnsupported } from '@/sync/hostPlugins/hostPlugin';
import { pluginOriginLabel } from '@/sync/hostPlugins/pluginListView';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { PluginIcon } from './PluginIcon';

export type PluginRowProps = {
  plugin: HostPlugin;
  onOpen: () => void;
  onToggle: (enabled: boolean) => void;
  onUpgrade: () => void;
  installing: boolean;
};

export function PluginRow(props: PluginRowProps) {
  const { plugin, onOpen } = props;
  const origin = hostPluginOrigin(plugin);
  const isUnsupported = hostPluginIsUnsupported(plugin);
  return (
    <CatalogueRow
      icon={<PluginIcon plugin={plugin} size={CATALOGUE_ICON_SIZE} radius={ui.radius.control} />}
      name={plugin.name}
      badges={origin !== 'builtin' && <PillBadge label={pluginOriginLabel(origin)} />}
      text={plugin.description}
      end={!isUnsupported && <PluginControl {...props} />}
      state={
        isUnsupported && (
          <PillBadge label={t('skills.pluginUnsupported')} testID={`plugin-unsupported-${plugin.id}`} />
        )
      }
      onPress={onOpen}
      testID={`plugin-row-${plugin.id}`}
    />
  );
}

function PluginControl({ plugin, onOpen, onToggle, onUpgrade, installing }: PluginRowProps) {
  const { colors } = useUnistyles().theme;
  const { id, name } = plugin;
  if (plugin.package && !plugin.installed) {
    const label = t(installing ? 'skills.pluginInstalling' : 'skills.pluginInstallAction');
    return (
      <Button
        label={label}
        accessibilityLabel={t('common.labelled', { label, value: name })}
        variant="secondary"
        size="compact"
        loading={installing}
        onPress={onOpen}
        testID={`plugin-install-${id}`}
      />
    );
  }
  if (hostPluginHasPackageUpdate(plugin)) {
    const label = t(installing ? 'skills.pluginInstalling' : 'skills.pluginUpdateAction');
    return (
      <Button
        label={label}
        accessibilityLabel={t('common.labelled', { label, value: name })}
        leading={
          <Icon name="arrow-up-circle-outline" size={16} color={buttonLook(colors, 'primary').label} />
        }
        size="compact"
        loading={installing}
        onPress={onUpgrade}
        testID={`plugin-update-${id}`}
      />
    );
  }
  return (
    <Switch
      accessibilityLabel={name}
      value={plugin.essential || plugin.enabled}
      disabled={plugin.essential}
      onValueChange={onToggle}
      testID={`plugin-enable-${id}`}
    />
  );
}
