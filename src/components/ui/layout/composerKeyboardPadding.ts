/** The padding of `AboveKeyboard`: the height of the keyboard, less the space that is already free below the view. */
export function composerKeyboardPadding(inputs: {
  keyboardVisible: boolean;
  keyboardHeight: number;
  safeBottom: number;
  reservedBelow: number;
}): number {
  'worklet';
  const { keyboardVisible, keyboardHeight, safeBottom, reservedBelow } = inputs;
  return keyboardVisible ? Math.max(0, keyboardHeight - safeBottom - reservedBelow) : 0;
}

/** The keyboard's animated `height` is negative while it is open. */
export function animatedComposerPadding(height: number, safeBottom: number, reservedBelow: number): number {
  'worklet';
  return composerKeyboardPadding({
    keyboardVisible: height < 0,
    keyboardHeight: -height,
    safeBottom,
    reservedBelow,
  });
}
