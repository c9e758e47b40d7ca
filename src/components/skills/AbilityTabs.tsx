import { ScrollView, StyleSheet } from 'react-native';
import { SegmentedTabs } from '@/components/ui/SegmentedTabs';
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
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false} style={styles.tabs}>
      <SegmentedTabs
        items={items}
        active={active}
        onChange={onChange}
        wholeLabels
        testIdPrefix="ability-tab"
      />
    </ScrollView>
  );
}

// They scroll on a narrow phone, so that the button beside them keeps its place.
const styles = StyleSheet.create({ tabs: { flexGrow: 0, flexShrink: 1 } });
