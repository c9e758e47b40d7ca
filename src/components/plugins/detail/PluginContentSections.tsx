/** What a plugin brings, what it needs, and who made it. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Item } from '@/components/ui/Item';
import { Icon } from '@/components/ui/icons/Icon';
import { PillBadge } from '@/components/ui/PillBadge';
import { Section } from '@/components/ui/SectionHeading';
import { StatusText } from '@/components/ui/StatusText';
import { Surface } from '@/components/ui/Surface';
import { Switch } from '@/components/ui/Switch';
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';
import { pluginInfoRows } from '@/sync/hostPlugins/pluginDetailModel';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { PluginIcon } from '../PluginIcon';

const TILE_SIZE = 30;

export function PluginMcpSection({ plugin: { mcpServers, color } }: { plugin: HostPlugin }) {
  const { textSecondary } = useUnistyles().theme.colors;
  if (!mcpServers?.length) return null;
  return (
    <Section title={t('common.withNote', { text: t('skills.pluginMcpSection'), note: mcpServers.length })}>
      <Surface tone="grouped" padding={0}>
        {mcpServers.map(({ name, icon = '' }) => (
          <Item
            key={name}
            title={name}
            titleLines={1}
            leftElement={<PluginIcon plugin={{ icon, color }} size={TILE_SIZE} />}
            rightElement={<Icon name="settings-outline" size={18} color={textSecondary} />}
          />
        ))}
      </Surface>
    </Section>
  );
}

/** The skills of a plugin can't be switched one by one: each switch here is that of the plugin. */
export function PluginSkillsSection({
  plugin: { id: pluginId, bundledSkills, icon, color, enabled, essential },
  onToggle,
}: {
  plugin: HostPlugin;
  onToggle: (enabled: boolean) => void;
}) {
  if (!bundledSkills?.length) return null;
  return (
    <Section
      title={t('common.withNote', { text: t('skills.pluginSkillsSection'), note: bundledSkills.length })}
    >
      <Surface tone="grouped" padding={0}>
        {bundledSkills.map(({ id, name, description }) => (
          <Item
            key={id}
            title={name}
            titleLines={1}
            subtitle={description}
            subtitleLines={1}
            leftElement={<PluginIcon plugin={{ icon, color }} size={TILE_SIZE} />}
            rightElement={
              <Switch
                value={enabled}
                disabled={essential}
                onValueChange={onToggle}
                testID={`plugin-skill-${pluginId}-${id}`}
              />
            }
          />
        ))}
      </Surface>
    </Section>
  );
}

export function PluginDependenciesSection({
  plugin: { dependencies },
  allPlugins,
  isSettingUp,
}: {
  plugin: HostPlugin;
  allPlugins: readonly HostPlugin[];
  isSettingUp: boolean;
}) {
  if (!dependencies?.length) return null;
  return (
    <Section
      title={t('common.withNote', { text: t('skills.pluginDependencies'), note: dependencies.length })}
    >
      <Surface tone="grouped" padding={0}>
        {dependencies.map((id) => {
          const dependency = allPlugins.find((other) => other.id === id);
          return (
            <Item
              key={id}
              title={dependency?.name || id}
              titleLines={1}
              subtitle={dependency?.description || id}
              subtitleLines={1}
              leftElement={
                dependency ? (
                  <PluginIcon plugin={dependency} size={TILE_SIZE} radius={ui.radius.control} />
                ) : (
                  <UnknownPluginIcon />
                )
              }
              rightElement={
                <DependencyState isInstalled={!!dependency?.installed} isSettingUp={isSettingUp} />
              }
              testID={`plugin-dependency-${id}`}
            />
          );
        })}
      </Surface>
    </Section>
  );
}

function UnknownPluginIcon() {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <View style={styles.unknown}>
      <Icon name="cube-outline" size={16} color={textSecondary} />
    </View>
  );
}

function DependencyState({ isInstalled, isSettingUp }: { isInstalled: boolean; isSettingUp: boolean }) {
  if (isInstalled) {
    return (
      <StatusText tone="good" style={styles.installed} textStyle={styles.installedLabel}>
        {t('skills.pluginDepInstalled')}
      </StatusText>
    );
  }
  if (!isSettingUp) return <PillBadge label={t('skills.pluginDepRequired')} />;
  return (
    <View style={styles.underWay}>
      <ActivityIndicator size="small" />
      <PillBadge label={t('skills.pluginInstalling')} />
    </View>
  );
}

export function PluginInfoSection({ plugin, version }: { plugin: HostPlugin; version: string | undefined }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const rows = pluginInfoRows(plugin, version);
  if (rows.length === 0) return null;
  return (
    <Section title={t('skills.pluginInfoSection')}>
      <Surface tone="grouped" padding={0}>
        {rows.map(({ label, value, isLink }) =>
          isLink ? (
            <Item
              key={label}
              title={t(label)}
              rightElement={<Icon name="open-outline" size={18} color={textSecondary} />}
              // The system shows by itself what it cannot open.
              onPress={() => void openExternalUrl(value).catch(() => {})}
              testID={label}
            />
          ) : (
            <Item key={label} title={t(label)} detail={value} detailStyle={styles.value} testID={label} />
          ),
        )}
      </Surface>
    </Section>
  );
}

const styles = StyleSheet.create((theme) => ({
  unknown: {
    width: TILE_SIZE,
    height: TILE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceHigh,
  },
  // Looks like the badges of the other states.
  installed: {
    paddingHorizontal: 5,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceRipple,
  },
  installedLabel: { ...ui.type.caption, ...semiBoldText() },
  underWay: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  value: { ...ui.type.body },
}));
