/**
 * The menus that the word under the cursor opens above a composer: commands at the start of a message, and otherwise
 * suggestions.
 */
import { type RefObject, useId, useState } from 'react';
import type { MultiTextInputHandle } from '@/components/ui/MultiTextInput';
import { hapticsLight } from '@/platform/haptics';
import {
  type ActiveWord,
  applySuggestion,
  findActiveWord,
  getActiveWordQuery,
  type TextSelection,
} from './activeWord';
import { type SlashEntry, searchSlashCommands } from './slashCommands';
import { movedSelection, suggestionId } from './suggestionList';
import { type SuggestionSource, useActiveSuggestions } from './useActiveSuggestions';

export type InputState = { text: string; selection: TextSelection };

/**
 * A word whose suggestions were dismissed or chosen. It gets no more of them until it changes, even if other words
 * follow.
 */
type SettledWord = { offset: number; text: string };

export type ComposerMenus = ReturnType<typeof useComposerMenus>;

export function useComposerMenus({
  value,
  input,
  prefixes,
  source,
  commands,
}: {
  value: string;
  input: RefObject<MultiTextInputHandle | null>;
  prefixes: readonly string[];
  source: SuggestionSource | undefined;
  commands: readonly SlashEntry[];
}) {
  // The text starts out empty, since the cursor in an initial draft is unknown.
  const [inputState, setInputState] = useState<InputState>({ text: '', selection: { start: 0, end: 0 } });
  const [settled, setSettled] = useState<SettledWord | null>(null);
  const [hasFocus, setFocus] = useState(false);
  const [commandAt, setCommandAt] = useState(0);

  const { text, selection } = inputState;
  // The input reports a text that was set from outside, such as a restored draft, only when the cursor moves.
  const isCurrent = text === value;
  const word = isCurrent ? offeredWord(inputState, prefixes) : undefined;
  const openWord = hasFocus && word && !isSettled(word, settled) ? word.activeWord : undefined;

  const isCommand = !!openWord?.startsWith('/');
  const entries = isCommand ? searchSlashCommands(commands, getActiveWordQuery(openWord)) : [];
  const selectedCommand = Math.max(0, Math.min(commandAt, entries.length - 1));
  if (selectedCommand !== commandAt) setCommandAt(selectedCommand);

  const [suggestions, selectedSuggestion, moveUp, moveDown] = useActiveSuggestions(
    isCommand ? undefined : openWord,
    source,
  );

  const listId = useId();
  const isOpen = entries.length + suggestions.length > 0;

  const apply = (replacement: string, addSpace: boolean) => {
    const applied = applySuggestion(text, selection, replacement, prefixes, addSpace);
    const cursor = applied.cursorPosition;
    input.current?.setTextAndSelection(applied.text, { start: cursor, end: cursor });
  };

  return {
    /** Null if the text has changed since the cursor was last reported. */
    cursor: isCurrent ? selection.end : null,
    isOpen,
    listId,
    /** Lets screen readers read out the selected row, since the focus stays in the input. */
    inputRole: isOpen && {
      role: 'combobox' as const,
      'aria-expanded': true,
      'aria-controls': listId,
      'aria-activedescendant': suggestionId(
        listId,
        isCommand ? selectedCommand : Math.max(0, selectedSuggestion),
      ),
    },
    entries,
    selectedCommand,
    suggestions,
    selectedSuggestion,
    /** The event handlers for the input. */
    listeners: {
      onFocus: () => setFocus(true),
      onBlur: () => setFocus(false),
      onStateChange: (state: InputState) => {
        setInputState(state);
        const next = offeredWord(state, prefixes);
        setSettled((before) => (next && !isSettled(next, before) ? null : before));
      },
    },
    move: (step: 1 | -1) => {
      if (entries.length > 0) setCommandAt(movedSelection(selectedCommand, step, entries.length));
      else if (step === 1) moveDown();
      else moveUp();
    },
    /** Chooses the selected row if no index is given. */
    choose: (index?: number) => {
      const entry = entries[index ?? selectedCommand];
      const suggestion = suggestions[index ?? Math.max(0, selectedSuggestion)];
      if (entry) {
        apply('', false);
        entry.dispatch();
      } else if (suggestion && word) {
        setSettled({ offset: word.offset, text: suggestion.text });
        apply(suggestion.text, true);
      }
      hapticsLight();
    },
    dismiss: () => setSettled(word ? { offset: word.offset, text: word.activeWord } : null),
  };
}

function offeredWord({ text, selection }: InputState, prefixes: readonly string[]): ActiveWord | undefined {
  const word = findActiveWord(text, selection, prefixes);
  const isLateCommand = word?.activeWord.startsWith('/') && text.slice(0, word.offset).trim() !== '';
  return isLateCommand ? undefined : word;
}

function isSettled({ offset, activeWord }: ActiveWord, settled: SettledWord | null): boolean {
  return (
    settled?.offset === offset && (activeWord === settled.text || activeWord.startsWith(`${settled.text} `))
  );
}
