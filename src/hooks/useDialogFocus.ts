import { type RefObject, useEffect, useRef } from 'react';
import type { TextInput } from 'react-native';

/** Phones show their keyboard only for a field of a dialog that has finished opening. */
const FOCUS_AFTER_MS = 120;

/** Give the ref to the field of a dialog that takes the focus once the dialog is open. */
export function useDialogFocus(isWanted = true): RefObject<TextInput | null> {
  const field = useRef<TextInput>(null);
  useEffect(() => {
    if (!isWanted) return;
    const timer = setTimeout(() => field.current?.focus(), FOCUS_AFTER_MS);
    return () => clearTimeout(timer);
  }, [isWanted]);
  return field;
}
