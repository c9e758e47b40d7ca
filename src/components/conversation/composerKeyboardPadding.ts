/** How far the composer rises: by the part of the keyboard that reaches above what is already kept free below it. */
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
