/** The multi-line text input of the composers. It grows with its text, and scrolls from `maxHeight` on. */
import { type Ref, useImperativeHandle, useRef } from 'react';
import {
  type TextInput,
  type TextInputChangeEvent,
  type TextInputKeyPressEvent,
  type TextInputSelectionChangeEvent,
  useWindowDimensions,
} from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { usePastedFiles } from '@/platform/pastedFiles';
import {
  focusAtEnd,
  isComposingKey,
  selectionAfterChange,
  type TextSelection,
  useTextPlacement,
} from '@/platform/textField';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { GrowingTextInput } from './GrowingTextInput';
import { type InputKeyEvent, inputViewport, mapInputKey } from './inputViewport';

export type { InputKeyEvent, TextSelection };

export type MultiTextInputHandle = {
  /** Sets both at once, so that the cursor never jumps to the end in between. */
  setTextAndSelection(text: string, selection: TextSelection): void;
  focus(): void;
  blur(): void;
};

export type MultiTextInputProps = {
  ref?: Ref<MultiTextInputHandle>;
  value: string;
  onChangeText: (text: string) => void;
  placeholder?: string;
  maxHeight?: number;
  paddingTop?: number;
  paddingBottom?: number;
  paddingLeft?: number;
  paddingRight?: number;
  /** Returns whether it has handled the key, whose default action is then prevented. */
  onKeyPress?: (event: InputKeyEvent) => boolean;
  onSelectionChange?: (selection: TextSelection) => void;
  onStateChange?: (state: { text: string; selection: TextSelection }) => void;
  onPasteFiles?: (files: readonly File[]) => void;
  onFocus?: () => void;
  onBlur?: () => void;
  editable?: boolean;
  /** Used in place of the placeholder. */
  accessibilityLabel?: string;
  /** While the input controls a list of suggestions. */
  role?: 'combobox';
  testID?: string;
};

export function MultiTextInput({
  ref,
  value,
  onChangeText,
  placeholder,
  maxHeight = 120,
  paddingTop = 0,
  paddingBottom = 0,
  paddingLeft = 0,
  paddingRight = 0,
  onKeyPress,
  onSelectionChange,
  onStateChange,
  onPasteFiles,
  editable = true,
  accessibilityLabel = placeholder,
  ...rest
}: MultiTextInputProps) {
  const { colors } = useUnistyles().theme;
  const { fontScale } = useWindowDimensions();
  const input = useRef<TextInput>(null);
  const reported = useRef<TextSelection>(null);
  const textAtTakenEnter = useRef<string>(null);
  const placement = useTextPlacement(input);
  usePastedFiles(input, onPasteFiles);

  const report = (text: string, selection: TextSelection) => {
    reported.current = selection;
    onStateChange?.({ text, selection });
    onSelectionChange?.(selection);
  };

  useImperativeHandle(ref, () => ({
    setTextAndSelection: (text, selection) => {
      if (!input.current) return;
      if (!placement.place(text, selection)) onChangeText(text);
      report(text, selection);
    },
    focus: () => {
      if (!editable) return;
      if (reported.current) input.current?.focus();
      else focusAtEnd(input.current);
    },
    blur: () => input.current?.blur(),
  }));

  const change = (event: TextInputChangeEvent) => {
    const { text } = event.nativeEvent;
    const selection = selectionAfterChange(event) ?? { start: text.length, end: text.length };
    // Phones insert the line break although the key was handled. React Native then restores the text from
    // `value`.
    const before = textAtTakenEnter.current;
    const isTakenEnter = before !== null && hasOneBreakMore(text, before);
    textAtTakenEnter.current = null;
    if (isTakenEnter) return;
    onChangeText(text);
    report(text, selection);
  };

  const select = ({ nativeEvent: { selection } }: TextInputSelectionChangeEvent) => {
    const { start, end } = reported.current ?? { start: 0, end: 0 };
    if (selection.start !== start || selection.end !== end) report(value, selection);
  };

  const pressKey = (event: TextInputKeyPressEvent) => {
    if (!onKeyPress || isComposingKey(event)) return;
    const key = mapInputKey(event.nativeEvent);
    const isTaken = !!key && onKeyPress(key);
    textAtTakenEnter.current = isTaken && key.key === 'Enter' ? value : null;
    if (isTaken) event.preventDefault();
  };

  const heightOf = (limit: number) =>
    inputViewport(limit, ui.type.input.lineHeight, fontScale, paddingTop, paddingBottom).height;
  return (
    <GrowingTextInput
      {...rest}
      ref={input}
      accessibilityLabel={accessibilityLabel}
      autoCapitalize="sentences"
      autoComplete="off"
      autoCorrect
      editable={editable}
      onChange={change}
      onKeyPress={pressKey}
      onSelectionChange={select}
      placeholder={placeholder}
      placeholderTextColor={colors.input.placeholder}
      selection={placement.selection}
      style={[
        styles.input,
        {
          paddingTop,
          paddingBottom,
          paddingLeft,
          paddingRight,
          // After its last character is deleted, Chromium collapses the input until the placeholder has been
          // laid out. A list beside it would grow meanwhile, and no longer be at its end.
          minHeight: heightOf(0),
          maxHeight: heightOf(maxHeight),
        },
      ]}
      submitBehavior="newline"
      textContentType="none"
      value={value}
    />
  );
}

/** Whether `text` is `before` with one more line break. If not, something else was typed since the handled Enter. */
function hasOneBreakMore(text: string, before: string): boolean {
  let at = 0;
  while (at < before.length && text[at] === before[at]) at++;
  return text[at] === '\n' && text.slice(at + 1) === before.slice(at);
}

const styles = StyleSheet.create((theme) => ({
  input: {
    ...ui.type.input,
    ...Typography.default(),
    width: '100%',
    textAlignVertical: 'top',
    color: theme.colors.input.text,
    _web: { outlineStyle: 'none' },
  },
}));
