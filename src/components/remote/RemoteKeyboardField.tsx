/**
 * An invisible text field for typing on the computer. It opens the on-screen keyboard. With a physical keyboard, it
 * also receives the keys that type nothing.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { Platform, TextInput, type TextInputChangeEvent, type TextInputKeyPressEvent } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { focusAtSelection, isComposingKey } from '@/platform/textField';
import { frames, type RemoteControlFrame } from './remoteFrames';
import {
  clipboardShortcut,
  isSingleCharacter,
  keyEventToChord,
  type RemoteKeyEvent,
  viewerIsMac,
} from './remoteKeys';
import { changedText, needsSentinelReset, SENTINEL, typingFrames } from './remoteTyping';

export type RemoteKeyboardHandle = { focus(): void; blur(): void };

type PhysicalKey = RemoteKeyEvent & { getModifierState?: (modifier: string) => boolean };

export function RemoteKeyboardField({
  ref,
  label,
  enabled,
  send,
  onCopy,
  onPaste,
}: {
  ref: Ref<RemoteKeyboardHandle>;
  label: string;
  enabled: boolean;
  send: (frame: RemoteControlFrame) => void;
  onCopy: () => void;
  onPaste: () => void;
}) {
  const input = useRef<TextInput>(null);
  const [text, setText] = useState(SENTINEL);
  /** A ref, since two changes may occur before the next render. */
  const typed = useRef(SENTINEL);
  /** The last text that the field reported before a reset. */
  const reported = useRef(SENTINEL);

  useImperativeHandle(
    ref,
    () => ({
      focus: () => {
        const end = typed.current.length;
        if (input.current) focusAtSelection(input.current, { start: end, end });
      },
      blur: () => input.current?.blur(),
    }),
    [],
  );

  const change = ({ nativeEvent }: TextInputChangeEvent) => {
    const next = nativeEvent.text;
    const previous = changedText([typed.current, reported.current], next);
    if (enabled) for (const frame of typingFrames(previous, next)) send(frame);
    reported.current = next;
    // A reset would interrupt the word that an input method is composing, and leave half of it on the computer.
    const isComposing = 'isComposing' in nativeEvent && nativeEvent.isComposing === true;
    typed.current = needsSentinelReset(next) && !isComposing ? SENTINEL : next;
    setText(typed.current);
  };

  const pressKey = (event: TextInputKeyPressEvent) => {
    const key = physicalKey(event);
    // The app's own shortcuts have priority.
    if (!enabled || !key || event.isDefaultPrevented()) return;
    const isMac = viewerIsMac();
    const shortcut = clipboardShortcut(key, isMac);
    const chord = typesCharacter(key, isMac) ? null : keyEventToChord(key);
    if (!shortcut && !chord) return;
    event.preventDefault();
    if (shortcut === 'copy') onCopy();
    else if (shortcut === 'paste') onPaste();
    else if (chord) send(frames.key(chord));
  };

  return (
    <TextInput
      ref={input}
      accessibilityLabel={label}
      value={text}
      onChange={change}
      onKeyPress={pressKey}
      onSubmitEditing={() => send(frames.key(['enter']))}
      submitBehavior="submit"
      blurOnSubmit={false}
      autoCorrect={false}
      autoComplete="off"
      autoCapitalize="none"
      spellCheck={false}
      caretHidden
      // The field sends the Tab key to the computer, so somebody who reached it with that key could not leave it.
      tabIndex={Platform.OS === 'web' ? -1 : undefined}
      style={styles.field}
      testID="remote-keyboard-field"
    />
  );
}

/** Null for the on-screen keyboard, whose keys change the text. */
function physicalKey(event: TextInputKeyPressEvent): PhysicalKey | null {
  if (isComposingKey(event)) return null;
  const key: Partial<PhysicalKey> & { key: string } = event.nativeEvent;
  const { metaKey, ctrlKey, altKey, shiftKey } = key;
  if (metaKey === undefined || ctrlKey === undefined || altKey === undefined || shiftKey === undefined) {
    return null;
  }
  return {
    key: key.key,
    metaKey,
    ctrlKey,
    altKey,
    shiftKey,
    getModifierState: (modifier) => key.getModifierState?.(modifier) ?? false,
  };
}

/** With AltGr, and with a Mac's Option key, keyboards type characters such as "@". */
function typesCharacter({ key, metaKey, ctrlKey, altKey, getModifierState }: PhysicalKey, isMac: boolean) {
  if (!isSingleCharacter(key) || key === ' ') return false;
  return !!getModifierState?.('AltGraph') || (isMac && altKey && !metaKey && !ctrlKey);
}

const styles = StyleSheet.create({
  field: { position: 'absolute', left: -4, top: -4, width: 1, height: 1, padding: 0, opacity: 0 },
});
