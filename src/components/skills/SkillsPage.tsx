/** What a machine's agents can do beyond chat: its plugins, its skills, and agents elsewhere. */

import { useLocalSearchParams } from 'expo-router';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { DetailPending } from '@/components/machines/DetailPending';
import { PluginDetailView } from '@/components/plugins/detail/PluginDetailView';
import { MarketplaceSettingsButton } from '@/components/plugins/market/MarketplaceSettingsButton';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { PageTitleBlock } from '@/components/ui/page/PageTitleBlock';
import { PageTopBar } from '@/components/ui/page/PageTopBar';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { isIosStorefrontBuild } from '@/config/storefrontPolicy';
import { useMachineDetail } from '@/hooks/useMachineDetail';
import { useOtherMachineName } from '@/hooks/useOtherMachineName';
import { useReturn } from '@/hooks/useReturn';
import { useCloseOnce } from '@/hooks/useRouteDetail';
import { isHostPluginVisibleOnClient } from '@/sync/hostPlugins/pluginListView';
import { invalidateHostPluginQueryCache } from '@/sync/hostPlugins/queryCache';
import type { MarketType } from '@/sync/ops/marketsAndAgents';
import { useMachine } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { type AbilityTab, AbilityTabs } from './AbilityTabs';
import { AgentMarketplaceView } from './AgentMarketplaceView';
import { PluginsTab } from './PluginsTab';
import { SkillsTab } from './SkillsTab';
import { usePluginList } from './usePluginList';

const MARKETS: Record<AbilityTab, MarketType> = {
  plugins: 'plugin',
  skills: 'skillhub',
  agents: 'agent_registry',
};

export function SkillsPage() {
  const { machineId, detail } = useMachineDetail('pluginDetail');
  const platform = useMachine(machineId)?.metadata?.platform;
  const subtitle = useOtherMachineName(machineId) ?? t('skills.subtitle');
  const list = usePluginList(machineId, platform);
  const visible = list.plugins.filter(isHostPluginVisibleOnClient);
  // An agent or another device may have changed something meanwhile. The skills are read again, too.
  useReturn(() => {
    if (machineId) invalidateHostPluginQueryCache(machineId);
  });

  const shown = visible.find(({ id }) => id === detail.id);
  // Until the machine has answered, the list is the catalogue's, which lacks what the user has added.
  const isComplete = useStorage((state) => state.isDataReady) && !list.loading && !list.error;
  const closeDetail = useCloseOnce(detail, !shown && isComplete);

  const [tab, setTab] = useState<AbilityTab>('plugins');
  // A link to a plugin waits for a list that has it, and opens it once.
  const { plugin: linked } = useLocalSearchParams<{ plugin?: string }>();
  const followed = useRef<string | undefined>(undefined);
  const canFollow = visible.some(({ id }) => id === linked);
  useEffect(() => {
    if (!linked || followed.current === linked || !(canFollow || detail.id)) return;
    followed.current = linked;
    // The page may have been reloaded while the details were open.
    if (detail.id) return;
    setTab('plugins');
    detail.open(linked);
  });

  if (shown) {
    return (
      <PluginDetailView
        key={`${machineId} ${shown.id}`}
        plugin={shown}
        onBack={closeDetail}
        machineId={machineId}
        targetPlatform={platform}
        onToggle={(enabled) => list.toggle(shown, enabled)}
        onInstalled={list.reload}
        allPlugins={visible}
      />
    );
  }
  if (detail.id) {
    return (
      <DetailPending
        machineId={machineId}
        error={list.loading ? null : list.error}
        onRetry={list.reload}
        onBack={closeDetail}
      />
    );
  }

  return (
    <View style={styles.page} testID="screen-skills">
      <PageTopBar
        left={<AbilityTabs active={tab} onChange={setTab} />}
        right={
          (tab === 'agents' || !isIosStorefrontBuild()) && (
            <MarketplaceSettingsButton
              key={`${machineId} ${tab}`}
              machineId={machineId}
              marketType={MARKETS[tab]}
            />
          )
        }
      />
      <TabBody isActive={tab === 'plugins'} title={t('skills.tabPlugins')} subtitle={subtitle}>
        <PluginsTab list={list} visible={visible} onOpen={detail.open} />
      </TabBody>
      <TabBody isActive={tab === 'skills'} title={t('skills.tabSkills')} subtitle={subtitle}>
        <SkillsTab machineId={machineId} />
      </TabBody>
      {tab === 'agents' && (
        <TabBody isActive title={t('skills.agentMarketTitle')} subtitle={t('skills.agentMarketSubtitle')}>
          <AgentMarketplaceView machineId={machineId} />
        </TabBody>
      )}
    </View>
  );
}

/** A tab that isn't active keeps its state and its place. */
function TabBody({
  isActive,
  title,
  subtitle,
  children,
}: {
  isActive: boolean;
  title: string;
  subtitle: string;
  children: ReactNode;
}) {
  const { bottom } = useSafeAreaInsets();
  return (
    <ScreenScroll
      keyboard
      style={!isActive && styles.hidden}
      contentContainerStyle={{ paddingTop: ui.space[3], paddingBottom: bottom + ui.space[8] }}
    >
      <ContentColumn variant="wide">
        <PageTitleBlock title={title} subtitle={subtitle} />
        {children}
      </ContentColumn>
    </ScreenScroll>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  hidden: { display: 'none' },
}));
