/*
 * Turns typing, arrow keys, Enter and pointing into a filtered list with one selected command,
 * which it closes the palette for and runs.
 */
import { useState } from 'react';
import { filterPaletteCommands, nextPaletteIndex, type PaletteCommand } from './paletteFilter';

/** The query and the selection, from opening the palette until it closes. */
export function useCommandPalette(commands: readonly PaletteCommand[], onClose: () => void) {
  const [searchQuery, setSearchQuery] = useState('');
  // Counts through the rows of all groups, as flattened in `rows`.
  const [selectedIndex, setSelectedIndex] = useState(0);
  const filteredCategories = filterPaletteCommands(commands, searchQuery);
  const rows = filteredCategories.flatMap((group) => group.commands);
  // Undefined when nothing matches.
  const selected: PaletteCommand | undefined = rows[selectedIndex];

  // Closing comes first, so the palette is gone even if the action throws.
  function handleSelectCommand(command: PaletteCommand): void {
    onClose();
    command.action();
  }

  return {
    searchQuery,
    filteredCategories,
    found: rows.length,
    selected,
    handleSelectCommand,
    select: (command: PaletteCommand) => setSelectedIndex(rows.indexOf(command)),

    handleSearchChange(query: string): void {
      setSearchQuery(query);
      // An index kept from a longer list could lie past the end of the new one.
      setSelectedIndex(0);
    },

    /** Returns whether the palette has handled the key. Its frame handles Escape. */
    handleKeyPress(key: string): boolean {
      if (key === 'ArrowDown' || key === 'ArrowUp') {
        // The update builds on the latest index, so quick presses add up. With three rows, Down at
        // index 2 stays at 2.
        setSelectedIndex((index) => nextPaletteIndex(index, key === 'ArrowDown' ? 1 : -1, rows.length));
        return true;
      }
      if (key === 'Enter' && selected) handleSelectCommand(selected);
      return key === 'Enter';
    },
  };
}
