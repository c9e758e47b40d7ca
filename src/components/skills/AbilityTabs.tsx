import { ScrollingTabs } from '@/components/ui/SegmentedTabs';
import { clientEdition } from '@/config/editionFeatures';
import { t } from '@/text';

export type AbilityTab = 'plugins' | 'skills' | 'agents';

export function AbilityTabs({
  active,
  onChange,
}: {
  active: AbilityTab;
  onChange: (tab: AbilityTab) => void;
}) {
  const items: { key: AbilityTab; label: string }[] = [
    { key: 'plugins', label: t('skills.tabPlugins') },
    { key: 'skills', label: t('skills.tabSkills') },
  ];
  if (clientEdition().features.agentMarket) items.push({ key: 'agents', label: t('skills.tabAgents') });
  return <ScrollingTabs items={items} active={active} onChange={onChange} testIdPrefix="ability-tab" />;
}
