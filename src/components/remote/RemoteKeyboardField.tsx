/**
 * An invisible text field that takes what is typed for the computer. It raises the on-screen keyboard, and beside a
 * physical one it also takes the keys that type nothing.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { TextInput, type TextInputKeyPressEvent } from 'react-native';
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
import { needsSentinelReset, SENTINEL, typingFrames } from './remoteTyping';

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
  /** Two changes may come before the next render. */
  const typed = useRef(SENTINEL);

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

  const change = (next: string) => {
    if (enabled) for (const frame of typingFrames(typed.current, next)) send(frame);
    typed.current = needsSentinelReset(next) ? SENTINEL : next;
    setText(typed.current);
  };

  const pressKey = (event: TextInputKeyPressEvent) => {
    const key = physicalKey(event);
    // The app's own shortcuts come first.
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
      onChangeText={change}
      onKeyPress={pressKey}
      onSubmitEditing={() => send(frames.key(['enter']))}
      submitBehavior="submit"
      blurOnSubmit={false}
      autoCorrect={false}
      autoComplete="off"
      autoCapitalize="none"
      spellCheck={false}
      caretHidden
      style={styles.field}
      testID="remote-keyboard-field"
    />
  );
}

/** Null for the on-screen keyboard, which shows in the text what it types. */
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
