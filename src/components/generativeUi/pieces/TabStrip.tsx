import { ScrollView } from 'react-native';
import { useChoiceKeys } from '@/components/ui/useChoiceKeys';
import { ui } from '@/theme/sizeTokens';
import { Chip } from './Controls';
import { useShownEntries } from './listRoom';

type TabStripProps = { labels: readonly string[]; selected: number; onSelect: (index: number) => void };

export function TabStrip({ labels, selected, onSelect }: TabStripProps) {
  const keysOf = useChoiceKeys(labels.length, selected, onSelect);
  return (
    <ScrollView
      horizontal
      role="tablist"
      showsHorizontalScrollIndicator={false}
      style={STRIP}
      contentContainerStyle={TABS}
    >
      {useShownEntries(labels).map((label, index) => (
        <Chip
          key={index}
          {...keysOf(index)}
          role="tab"
          label={label}
          selected={index === selected}
          onPress={() => onSelect(index)}
        />
      ))}
    </ScrollView>
  );
}

/** A scroll view would take up the height that its column has to spare. */
const STRIP = { flexGrow: 0 };
const TABS = { gap: ui.space[1] };
