import type { StyleProp, TextStyle } from 'react-native';

/** `raw` is the source as it was written, for a formula that can't be set. */
type FormulaProps = { tex: string; raw: string };

export function RenderMathBlock({ raw }: FormulaProps & { selectable: boolean }) {
  return raw;
}

export function InlineMath({ raw }: FormulaProps & { display: boolean; baseStyle?: StyleProp<TextStyle> }) {
  return raw;
}
