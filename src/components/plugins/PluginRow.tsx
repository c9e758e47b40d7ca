/** One plugin in the list, with the one control that fits its state. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { buttonLook } from '@/components/ui/buttonLook';
import { Icon } from '@/components/ui/icons/Icon';
import { PillBadge } from '@/components/ui/PillBadge';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Switch } from '@/components/ui/Switch';
import { Text } from '@/components/ui/Text';
import { hostPluginHasPackageUpdate } from '@/sync/hostPlugins/artifacts';
import { hostPluginOrigin } from '@/sync/hostPlugins/builtinHostPlugins';
import { type HostPlugin, hostPluginIsUnsupported } from '@/sync/hostPlugins/hostPlugin';
import { pluginOriginLabel } from '@/sync/hostPlugins/pluginListView';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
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
  return (
    <View style={styles.row} testID={`plugin-row-${plugin.id}`}>
      {/* It lies below the rest, since a button must not hold another one. */}
      <PlainPressable
        feedback="fill"
        accessibilityLabel={plugin.name}
        onPress={onOpen}
        style={[StyleSheet.absoluteFill, styles.press]}
      />
      <View style={styles.about}>
        <PluginIcon plugin={plugin} size={ui.control.default} radius={ui.radius.control} />
        <View style={styles.words}>
          <View style={styles.title}>
            <Text numberOfLines={1} style={styles.name}>
              {plugin.name}
            </Text>
            {origin !== 'builtin' && <PillBadge label={pluginOriginLabel(origin)} />}
          </View>
          <Text numberOfLines={2} style={styles.description}>
            {plugin.description}
          </Text>
        </View>
      </View>
      <PluginControl {...props} />
    </View>
  );
}

function PluginControl({ plugin, onOpen, onToggle, onUpgrade, installing }: PluginRowProps) {
  const { colors } = useUnistyles().theme;
  const { id, name } = plugin;
  if (hostPluginIsUnsupported(plugin)) {
    return <PillBadge label={t('skills.pluginUnsupported')} testID={`plugin-unsupported-${id}`} />;
  }
  if (plugin.package && !plugin.installed) {
    return (
      <Button
        label={t(installing ? 'skills.pluginInstalling' : 'skills.install')}
        variant="secondary"
        size="compact"
        loading={installing}
        onPress={onOpen}
        testID={`plugin-install-${id}`}
      />
    );
  }
  if (hostPluginHasPackageUpdate(plugin)) {
    return (
      <Button
        label={t(installing ? 'skills.pluginInstalling' : 'skills.pluginUpdateAction')}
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

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    minHeight: 72,
    padding: ui.space[3],
  },
  press: { borderRadius: ui.radius.card },
  about: { flex: 1, flexDirection: 'row', gap: ui.space[3], minWidth: 0, pointerEvents: 'none' },
  words: { flex: 1, minWidth: 0 },
  // A badge that would squeeze the name goes below it.
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: ui.space[2] },
  name: { ...ui.type.body, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
  description: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
}));
