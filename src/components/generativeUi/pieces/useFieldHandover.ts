/**
 * A form is drawn anew when its reply is finished, also while someone types in it. The new field then takes over the
 * focus before the browser handles another key; on phones the keyboard stays.
 */

import { useLayoutEffect, useRef } from 'react';
import type { TextInput } from 'react-native';
import { useLatest } from '@/loading/useLatest';
import { focusAtSelection, selectionOf, type TextSelection } from '@/platform/textField';
import { createHandover } from '@/utils/handover';

type HeldField = { text: string; selection: TextSelection | null };

const fields = createHandover<HeldField>();

/** `place` names the field among all others, whichever view draws it. */
export function useFieldHandover(place: string, text: string, write: (text: string) => void) {
  const input = useRef<TextInput>(null);
  const selection = useRef<TextSelection | null>(null);
  const latest = useLatest({ text, write });
  useLayoutEffect(() => {
    const field = input.current;
    if (!field) return;
    const held = fields.take(place);
    if (held) {
      // What reads as the same value may be written otherwise, such as "1." for 1.
      if (held.text !== latest.current.text) latest.current.write(held.text);
      focusAtSelection(field, held.selection);
    }
    return () => {
      if (!field.isFocused()) return;
      fields.leave(place, { text: latest.current.text, selection: selectionOf(field) ?? selection.current });
    };
  }, [place, latest]);
  return {
    ref: input,
    onSelectionChange: (event: { nativeEvent: { selection: TextSelection } }) => {
      selection.current = event.nativeEvent.selection;
    },
  };
}
