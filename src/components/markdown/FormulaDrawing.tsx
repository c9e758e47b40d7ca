import type { Formula } from './typesetTex';

export type FormulaDrawingProps = {
  formula: Formula;
  /** What a screen reader says. */
  label: string;
  fontSize: number;
  color: string;
  /** The formula is within a text, not on a line of its own. */
  isInline: boolean;
  testID: string;
};

/** A long formula can't be broken into lines: it gets a line of its own, in which it scrolls. */
const SCROLLING = {
  maxWidth: '100%',
  overflowX: 'auto',
  overflowY: 'hidden',
  scrollbarWidth: 'none',
} as const;

/** A formula, aligned with the baseline of the text around it. */
export function FormulaDrawing({ formula, label, fontSize, color, isInline, testID }: FormulaDrawingProps) {
  const height = formula.height * fontSize;
  return (
    <span
      role="img"
      aria-label={label}
      data-testid={testID}
      style={{
        display: 'inline-block',
        flexShrink: 0,
        height,
        verticalAlign: -formula.depth * fontSize,
        lineHeight: 0,
        color,
        ...(isInline && SCROLLING),
      }}
    >
      <span
        style={{ display: 'inline-block', width: formula.width * fontSize, height }}
        // Safe, since `typesetTex` only lets elements and attributes pass that draw.
        dangerouslySetInnerHTML={{ __html: formula.svg }}
      />
    </span>
  );
}
