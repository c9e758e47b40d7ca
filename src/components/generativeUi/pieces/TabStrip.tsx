import { ScrollView } from 'react-native';
import { touchSlop } from '@/components/ui/hitArea';
import { useChoiceKeys } from '@/components/ui/useChoiceKeys';
import { canHover } from '@/platform/canHover';
import { ui } from '@/theme/sizeTokens';
import { Chip } from './Controls';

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
      {labels.map((label, index) => (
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

/** The scroll view would clip the area that a finger hits around each tab. */
const TOUCH_ROOM = canHover ? 0 : touchSlop(ui.control.compact);
/** A scroll view would otherwise fill the free height of its column. */
const STRIP = { flexGrow: 0, marginVertical: -TOUCH_ROOM };
const TABS = { gap: ui.space[1], paddingVertical: TOUCH_ROOM };
