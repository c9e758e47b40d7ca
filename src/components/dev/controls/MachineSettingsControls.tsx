import { MarketplaceSettingsButton } from '@/components/plugins/market/MarketplaceSettingsButton';
import { useMachineFilter } from '@/sync/store/machineHooks';
import { ControlRow, ControlSection } from './ControlSection';

const MARKETS = ['plugin', 'skillhub', 'agent_registry'] as const;

/** They change the machine itself, as they will on the page of skills. */
export function MachineSettingsControls() {
  const { machineId } = useMachineFilter();
  return (
    <ControlSection title="Settings of the machine">
      <ControlRow label="marketplaces">
        {MARKETS.map((marketType) => (
          <MarketplaceSettingsButton key={marketType} machineId={machineId} marketType={marketType} />
        ))}
        <MarketplaceSettingsButton marketType="plugin" />
      </ControlRow>
    </ControlSection>
  );
}
