/**
 * A form is mounted again when its reply is complete, even while someone is typing in it. The new field then takes over
 * the focus before the browser handles another key, and on phones the keyboard stays open.
 */

import { useLayoutEffect, useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { endSecretTyping } from '@/components/ui/layer/secretTyping';
import { useLatest } from '@/loading/useLatest';
import { focusAtSelection, selectionOf, type TextSelection } from '@/platform/textField';
import { createHandover } from '@/utils/handover';

type FieldState = { text: string; selection: TextSelection | null };

const fields = createHandover<FieldState>();

/** `place` identifies the field, whichever view renders it. */
export function useFieldHandover(place: string, text: string, write: (text: string) => void) {
  const input = useRef<TextInput>(null);
  const selection = useRef<TextSelection | null>(null);
  const [, setTaken] = useState(false);
  const latest = useLatest({ text, write });
  useLayoutEffect(() => {
    const field = input.current;
    if (!field) return;
    const previous = fields.take(place);
    if (previous) {
      // The text may differ from that of the value, such as "1." for 1.
      if (previous.text !== latest.current.text) latest.current.write(previous.text);
      endSecretTyping();
      focusAtSelection(field, previous.selection);
      // Another render makes React run the effects of the new field now. In browsers one of them sets the selection, and
      // after the next key it would put the caret before the typed letter.
      setTaken(true);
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
