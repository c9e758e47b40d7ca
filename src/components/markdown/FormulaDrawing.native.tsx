import { View } from 'react-native';
import { SvgXml } from 'react-native-svg';
import type { FormulaDrawingProps } from './FormulaDrawing';

/**
 * Within a text, the platform puts a view's bottom on the baseline, so the formula is moved down by the part that
 * belongs below it.
 */
export function FormulaDrawing({ formula, label, fontSize, color, testID }: FormulaDrawingProps) {
  const width = formula.width * fontSize;
  const height = formula.height * fontSize;
  return (
    <View
      accessible
      role="img"
      aria-label={label}
      testID={testID}
      style={{ width, height, transform: [{ translateY: formula.depth * fontSize }] }}
    >
      <SvgXml xml={formula.svg} width={width} height={height} color={color} />
    </View>
  );
}
