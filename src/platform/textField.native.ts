import { type RefObject, useLayoutEffect, useState } from 'react';
import type { TextInput, TextInputChangeEvent } from 'react-native';
import type { TextSelection } from './textField';

export type { TextSelection };

export function selectionAfterChange({ nativeEvent }: TextInputChangeEvent): TextSelection | null {
  // The library's types leave the selection out.
  const change: { text: string; selection?: TextSelection } = nativeEvent;
  return change.selection ?? null;
}

/** A phone reports no keys of a composition. */
export function isComposingKey(): boolean {
  return false;
}

export function focusAtEnd(input: TextInput | null): void {
  input?.focus();
}

/** Phones do that by themselves. */
export function placeCaretAtEnd(): void {}

export function selectionOf(): TextSelection | null {
  return null;
}

export function focusAtSelection(input: TextInput, selection: TextSelection | null): void {
  input.focus();
  if (selection) input.setSelection(selection.start, selection.end);
}

/** React Native applies a new text and selection together when both come with the same render. */
export function useTextPlacement(_input: RefObject<TextInput | null>) {
  const [selection, setSelection] = useState<TextSelection>();
  // After this render the user controls the selection again.
  useLayoutEffect(() => {
    if (selection) setSelection(undefined);
  }, [selection]);
  return {
    selection,
    place: (_text: string, next: TextSelection) => {
      setSelection(next);
      return false;
    },
  };
}
