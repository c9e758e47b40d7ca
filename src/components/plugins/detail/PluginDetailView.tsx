/** The details of one plugin of a machine, with everything that can be done with it. */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { OtherMachineName } from '@/components/machines/PageMachineName';
import { Button } from '@/components/ui/Button';
import { buttonLook } from '@/components/ui/buttonLook';
import { Icon } from '@/components/ui/icons/Icon';
import { PercentBar } from '@/components/ui/PercentBar';
import { DetailBackBar } from '@/components/ui/page/PageTopBar';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { modelsLocked, ownModelsAllowed } from '@/config/editionFeatures';
import { type HostPlugin, hostPluginAuthCommand } from '@/sync/hostPlugins/hostPlugin';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { PluginIcon } from '../PluginIcon';
import { PluginPageHost } from '../page/PluginPageHost';
import { PluginAccountSection } from './PluginAccountSection';
import { PluginBanner } from './PluginBanner';
import {
  PluginDependenciesSection,
  PluginInfoSection,
  PluginMcpSection,
  PluginSkillsSection,
} from './PluginContentSections';
import { PluginHeader } from './PluginHeader';
import { PluginPlanKeySection } from './PluginPlanKeySection';
import { PluginSearchProviderPanel } from './PluginSearchProviderPanel';
import { PluginSecureInputFormPanel } from './PluginSecureInputFormPanel';
import { PluginSubscriptionSection } from './PluginSubscriptionSection';
import { usePluginActions } from './usePluginActions';

const ICON_SIZE = 64;

export type PluginDetailViewProps = {
  plugin: HostPlugin;
  onBack: () => void;
  /** Without a machine, the plugin can only be read about. */
  machineId: string | undefined;
  /** The machine's platform, such as "linux". */
  targetPlatform: string | undefined;
  /** Switches the whole plugin. */
  onToggle: (enabled: boolean) => void;
  /** Reloads what the page lists. */
  onInstalled: () => Promise<void>;
  /** The plugins that the page lists, among them those that this one depends on. */
  allPlugins: readonly HostPlugin[];
};

/** Give it the machine and the plugin as its React key: a secret that is being typed for one must not reach another. */
export function PluginDetailView(props: PluginDetailViewProps) {
  const { plugin, onBack, machineId, onToggle, allPlugins } = props;
  const { id, name, description, color, enabled } = plugin;
  const actions = usePluginActions(props);
  const { isPresent, page, quotaVendor, version } = actions.model;
  const { colors } = useUnistyles().theme;
  const { bottom } = useSafeAreaInsets();
  const isReady = isPresent && enabled;

  return (
    <View style={styles.page} testID={`plugin-detail-${id}`}>
      <DetailBackBar hasHeadingBelow title={name} onBack={onBack} testID={`plugin-detail-back-${id}`} />
      <ScreenScroll keyboard contentContainerStyle={{ paddingBottom: bottom + ui.space[8] }}>
        <View style={styles.column}>
          <OtherMachineName machineId={machineId} />
          <PluginIcon plugin={plugin} size={ICON_SIZE} radius={ui.radius.card} />
          <PluginHeader plugin={plugin} actions={actions} onToggle={onToggle} />
          <PluginBanner plugin={plugin} actions={actions} />
          {plugin.supported === false && (
            <Surface tone="muted" border style={styles.notice}>
              <Text style={styles.noticeTitle}>{t('skills.pluginUnsupported')}</Text>
              <Text style={styles.small} testID={`plugin-unsupported-reason-${id}`}>
                {plugin.unsupportedReason || t('skills.pluginUnsupportedHint')}
              </Text>
            </Surface>
          )}
          {!!description && <Text style={styles.small}>{description}</Text>}
          <PluginMcpSection plugin={plugin} />
          <PluginSkillsSection plugin={plugin} onToggle={onToggle} />
          <PluginDependenciesSection
            plugin={plugin}
            allPlugins={allPlugins}
            isSettingUp={actions.isSettingUp}
          />
          {page && machineId && isPresent && (
            <View testID={`plugin-owned-detail-${id}`}>
              <PluginPageHost
                visible
                embedded
                onClose={() => {}}
                machineId={machineId}
                pluginId={id}
                page={page.id}
                allowedMethods={page.rpc}
                title={page.title}
              />
            </View>
          )}
          {quotaVendor && enabled && !modelsLocked() && (
            <PluginSubscriptionSection
              machineId={machineId}
              plugin={plugin}
              vendor={quotaVendor}
              actions={actions}
            />
          )}
          {plugin.secureInputForm && machineId && isReady && (
            <PluginSecureInputFormPanel machineId={machineId} pluginId={id} form={plugin.secureInputForm} />
          )}
          {machineId && isReady && <PluginSearchProviderPanel machineId={machineId} pluginId={id} />}
          {plugin.profilePresets && isReady && ownModelsAllowed() && (
            <PluginPlanKeySection machineId={machineId} pluginId={id} presets={plugin.profilePresets} />
          )}
          {!quotaVendor && isPresent && hostPluginAuthCommand(plugin) && (
            <PluginAccountSection machineId={machineId} plugin={plugin} actions={actions} />
          )}
          <PluginInfoSection plugin={plugin} version={version} />
          {actions.progress !== null && <PercentBar percent={actions.progress} color={color} />}
          {actions.canUninstall && (
            <Button
              label={t('skills.pluginUninstall')}
              leading={
                <Icon name="trash-outline" size={18} color={buttonLook(colors, 'destructive').label} />
              }
              variant="destructive"
              disabled={!actions.canAct}
              loading={actions.isUninstalling}
              onPress={actions.uninstall}
              style={styles.uninstall}
              testID={`plugin-uninstall-${id}`}
            />
          )}
        </View>
      </ScreenScroll>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  column: { gap: ui.space[5], paddingTop: ui.space[3], paddingHorizontal: ui.space[6] },
  small: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  notice: { gap: ui.space[1] },
  noticeTitle: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  uninstall: { alignSelf: 'flex-start' },
}));
