/**
 * The only way in which a drawn interface speaks for the user. Words go to the agent at once if the agent's own button
 * has shown them. All others wait in a bar below their control until the user sends them.
 */
import { useLayoutEffect, useMemo } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { createStore, useStore } from 'zustand';
import { createHandover } from '@/utils/handover';
import type { InlineUiActions } from '../inlineUiActions';
import { ConfirmBar, type WordsToConfirm } from '../sandbox/ConfirmBar';

/** The press or change that says something. */
export type Trigger = {
  /** The id of the control, if it shows the bar itself. */
  control?: string;
  /** The pressed button's label, and the words below it. Missing for a control that speaks while the user changes it. */
  shown?: readonly [label: string, below: string];
};

export type UserWords = WordsToConfirm &
  Trigger & {
    /** What a button must show for these words to go at once. */
    said: readonly string[];
  };

export type Speaker = ReturnType<typeof createSpeaker>;

/** Longer texts would make a button unreadable. */
const SHOWN_MAX_CHARS = 120;
const SHOWN_MAX_LINES = 4;

const isShort = (text: string) =>
  text.length <= SHOWN_MAX_CHARS && text.split('\n').length <= SHOWN_MAX_LINES;

const isSame = (text: string, other: string) => text.trim().toLowerCase() === other.trim().toLowerCase();

/** What a button shows below its label, so that one reads what a press sends or copies. */
export function wordsBelow(words: string, label: string): string {
  if (isSame(words, label)) return '';
  if (isShort(words)) return words;
  return `${words.split('\n', SHOWN_MAX_LINES).join('\n').slice(0, SHOWN_MAX_CHARS).trimEnd()}…`;
}

function besideLabel(said: readonly string[], label: string): string {
  return said.filter((text) => !isSame(text, label)).join(' · ');
}

export function createSpeaker({ author, onSend }: Pick<InlineUiActions, 'author' | 'onSend'>) {
  const waiting = createStore<{ words: UserWords | null }>(() => ({ words: null }));
  const isAgent = author === 'agent';
  return {
    waiting,
    /** The words that belong below a button's label. Empty where the bar will show them. */
    below(said: readonly string[], label: string) {
      const words = besideLabel(said, label);
      return isAgent && isShort(words) ? words : '';
    },
    /** Missing if nobody can answer. */
    say:
      onSend &&
      ((words: UserWords) => {
        const { said, shown, holdsSecret, text } = words;
        const wereShown = !!shown && isSame(besideLabel(said, shown[0]), shown[1]);
        if (isAgent && wereShown && !holdsSecret) onSend(text);
        else waiting.setState({ words });
      }),
    confirm({ text }: WordsToConfirm) {
      waiting.setState({ words: null });
      onSend?.(text);
    },
    cancel: () => waiting.setState({ words: null }),
  };
}

const left = createHandover<UserWords>();

/** `place` identifies the interface, which is mounted again when its reply is complete. */
export function useSpeaker({ author, onSend }: InlineUiActions, place: string): Speaker {
  // Every part of the interface renders again when this changes.
  const speaker = useMemo(() => createSpeaker({ author, onSend }), [author, onSend]);
  useLayoutEffect(() => {
    const { waiting } = speaker;
    const words = left.take(place);
    // The control has another id now.
    if (words) waiting.setState({ words: { ...words, control: undefined } });
    return () => {
      const { words } = waiting.getState();
      if (words) left.leave(place, words);
    };
  }, [speaker, place]);
  return speaker;
}

/** Asks about the words of a control, or of those that don't ask themselves. */
export function WordsBar({ speaker, control }: { speaker: Speaker; control?: string }) {
  const words = useStore(speaker.waiting, (state) => state.words);
  if (!words || words.control !== control) return null;
  return <ConfirmBar pending={words} onSend={speaker.confirm} onCancel={speaker.cancel} style={styles.bar} />;
}

const styles = StyleSheet.create({
  // The panel around it has a padding.
  bar: { alignSelf: 'stretch', margin: 0, marginTop: 0 },
});
