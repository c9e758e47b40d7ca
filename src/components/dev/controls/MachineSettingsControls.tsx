import { View } from 'react-native';
import { DecisionModelSettings } from '@/components/models/settings/DecisionModelSettings';
import { ManagedModelCatalogMoreButton } from '@/components/models/settings/ManagedModelCatalogMoreButton';
import { VideoBackendSettings } from '@/components/models/settings/VideoBackendSettings';
import { MarketplaceSettingsButton } from '@/components/plugins/market/MarketplaceSettingsButton';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import { machineListProfiles } from '@/sync/ops/models';
import { useMachineFilter } from '@/sync/store/machineHooks';
import { ControlRow, ControlSection } from './ControlSection';

const MARKETS = ['plugin', 'skillhub', 'agent_registry'] as const;

/** They change the machine itself, as they will on their own pages. */
export function MachineSettingsControls() {
  const { machineId } = useMachineFilter();
  const profiles = useKeyedLoad(machineId, machineListProfiles);
  return (
    <ControlSection title="Settings of the machine">
      <ControlRow label="marketplaces">
        {MARKETS.map((marketType) => (
          <MarketplaceSettingsButton key={marketType} machineId={machineId} marketType={marketType} />
        ))}
        <MarketplaceSettingsButton marketType="plugin" />
      </ControlRow>
      {machineId && (
        <View key={machineId}>
          <DecisionModelSettings machineId={machineId} />
          {profiles.data?.videoBackend && (
            <VideoBackendSettings
              machineId={machineId}
              info={profiles.data.videoBackend}
              reload={profiles.reload}
              allowsOwnKeys
            />
          )}
          <ManagedModelCatalogMoreButton machineId={machineId} onSaved={profiles.reload} />
        </View>
      )}
    </ControlSection>
  );
}
