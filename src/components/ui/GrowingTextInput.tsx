/** A multi-line text input that grows with its text, from the `minHeight` of its style up to the `maxHeight`. */
import { type Ref, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { TextInput, type TextInputProps } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';

export type GrowingTextInputProps = Omit<TextInputProps, 'multiline' | 'numberOfLines' | 'onLayout'> & {
  value: string;
  ref?: Ref<TextInput | null>;
};

export function GrowingTextInput({ ref, style, ...rest }: GrowingTextInputProps) {
  const input = useRef<TextInput>(null);
  useImperativeHandle<TextInput | null, TextInput | null>(ref, () => input.current, []);
  // This runs after every render, since the text, the placeholder and the style all decide the height.
  useLayoutEffect(() => fitToText(input.current));
  return (
    <TextInput
      {...rest}
      ref={input}
      multiline
      numberOfLines={1}
      // With another width, the text wraps differently.
      onLayout={() => fitToText(input.current)}
      style={[styles.input, style]}
    />
  );
}

/** Does the same as `field-sizing: content`, for browsers that lack it (WebKit). */
function fitToText(input: unknown): void {
  if (!(input instanceof HTMLTextAreaElement) || CSS.supports('field-sizing', 'content')) return;
  const { style, offsetHeight, clientHeight } = input;
  // A screen beneath another one has no height to measure.
  if (offsetHeight === 0) return;
  const { marginBottom, overflowY } = style;
  // The input collapses to be measured, and the margin holds its place. Otherwise a list beside it would grow for
  // that moment, and the browser would pull the list's scroll offset back.
  Object.assign(style, { height: '0', marginBottom: `${offsetHeight}px`, overflowY: 'hidden' });
  const borders = offsetHeight - clientHeight;
  Object.assign(style, { height: `${input.scrollHeight + borders}px`, marginBottom, overflowY });
}

const styles = StyleSheet.create({
  input: { _web: { fieldSizing: 'content' } },
});
