/** The command palette's card. The focus stays in its input, whose keys move the selection in the list below. */
import { type TextInputKeyPressEvent, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { SearchField } from '@/components/ui/SearchField';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { CommandPaletteResults, PALETTE_LIST_ID, paletteRowId } from './CommandPaletteResults';
import type { PaletteCommand } from './paletteFilter';
import { useCommandPalette } from './useCommandPalette';

/** A click on a heading or between two rows would otherwise take the focus from the input. */
const KEEP_FOCUS = {
  onMouseDown: (event: MouseEvent) => {
    // The input is exempt, since a press there must still place the caret and select text.
    if (!(event.target instanceof HTMLInputElement)) event.preventDefault();
  },
};

/**
 * The hook holds the query, the filtered commands and the selection. The input and the list both
 * draw from it, so the keys and the pointer move the same selection.
 */
export function CommandPalette({
  commands,
  onClose,
}: {
  commands: readonly PaletteCommand[];
  onClose: () => void;
}) {
  const palette = useCommandPalette(commands, onClose);
  // If this is undefined, the input is reported as collapsed and names no active row.
  const { selected } = palette;

  const onKeyPress = (event: TextInputKeyPressEvent) => {
    const { nativeEvent } = event;
    // While a character is being composed, the arrow keys and Enter choose among its candidates.
    if ('isComposing' in nativeEvent && nativeEvent.isComposing) return;
    // Only a key that the palette has used loses its default effect, such as an arrow key moving
    // the caret. Other keys must get through, or nothing could be typed.
    if (palette.handleKeyPress(nativeEvent.key)) event.preventDefault();
  };

  // Screen readers follow the focus, which stays in the input, so they learn of the selected row
  // through aria-activedescendant. The ids given here must therefore match those that the list
  // puts on its rows, which is why both come from CommandPaletteResults.
  return (
    <View {...KEEP_FOCUS} testID="command-palette" style={styles.card}>
      <View style={styles.search}>
        <SearchField
          testID="command-palette-input"
          role="combobox"
          aria-expanded={selected !== undefined}
          aria-controls={PALETTE_LIST_ID}
          aria-activedescendant={selected && paletteRowId(selected)}
          placeholder={t('commandPalette.placeholder')}
          value={palette.searchQuery}
          onChangeText={palette.handleSearchChange}
          found={palette.found}
          onKeyPress={onKeyPress}
          autoFocus
          autoComplete="off"
          autoCorrect={false}
          autoCapitalize="none"
          returnKeyType="go"
        />
      </View>
      <CommandPaletteResults
        categories={palette.filteredCategories}
        selected={selected}
        onSelectCommand={palette.handleSelectCommand}
        onSelectionChange={palette.select}
      />
    </View>
  );
}

/**
 * The card grows with its results up to 500 and shrinks if the window has less room; the hidden
 * overflow clips the rows at its rounded corners. color-mix takes a percentage, so a shadow
 * opacity of 0.1 is written as 10%.
 */
const styles = StyleSheet.create((theme) => ({
  card: {
    flexShrink: 1,
    maxHeight: 500,
    overflow: 'hidden',
    borderRadius: ui.radius.dialog,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.surface,
    boxShadow: `0 ${ui.space[5]}px ${ui.space[10]}px color-mix(in srgb, ${theme.colors.shadow.color} ${theme.colors.shadow.opacity * 100}%, transparent)`,
  },
  search: {
    padding: ui.space[3],
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.divider,
  },
}));
