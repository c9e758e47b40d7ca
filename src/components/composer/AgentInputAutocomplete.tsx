import { View } from 'react-native';
import { FloatingOverlay } from '@/components/ui/popover/FloatingOverlay';
import { LIST_ROLE, SuggestionRow, useSelectedRowInView } from './FloatingSuggestions';
import { suggestionId } from './suggestionList';

const MAX_HEIGHT = 240;

/** The list of suggestions over a composer. */
export function AgentInputAutocomplete({
  listId,
  suggestions,
  selectedIndex = -1,
  onSelect,
  itemHeight,
  maxHeight = MAX_HEIGHT,
}: {
  listId?: string;
  /** The rendered rows. */
  suggestions: readonly React.ReactElement[];
  selectedIndex?: number;
  onSelect: (index: number) => void;
  itemHeight: number;
  maxHeight?: number;
}) {
  const list = useSelectedRowInView(selectedIndex, itemHeight);
  if (suggestions.length === 0) return null;
  return (
    <FloatingOverlay
      scrollRef={list}
      maxHeight={Math.min(MAX_HEIGHT, maxHeight)}
      keyboardShouldPersistTaps="always"
    >
      <View {...LIST_ROLE} id={listId} testID="composer-suggestions">
        {suggestions.map((suggestion, index) => (
          <SuggestionRow
            key={suggestion.key}
            id={suggestionId(listId, index)}
            selected={index === selectedIndex}
            height={itemHeight}
            onPress={() => onSelect(index)}
          >
            {suggestion}
          </SuggestionRow>
        ))}
      </View>
    </FloatingOverlay>
  );
}
