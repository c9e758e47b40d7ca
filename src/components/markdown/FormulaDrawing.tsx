import type { Formula } from './typesetTex';

export type FormulaDrawingProps = {
  formula: Formula;
  /** What a screen reader reads out. */
  label: string;
  fontSize: number;
  color: string;
  testID: string;
};

/** Stands on the line of the text around it. */
export function FormulaDrawing({ formula, label, fontSize, color, testID }: FormulaDrawingProps) {
  return (
    <span
      role="img"
      aria-label={label}
      data-testid={testID}
      style={{
        display: 'inline-block',
        flexShrink: 0,
        width: formula.width * fontSize,
        height: formula.height * fontSize,
        verticalAlign: -formula.depth * fontSize,
        lineHeight: 0,
        color,
      }}
      // `typesetTex` lets only elements and attributes pass that draw.
      dangerouslySetInnerHTML={{ __html: formula.svg }}
    />
  );
}
