import type { ReactNode } from 'react';
import { FormulaDrawing } from './FormulaDrawing';
import { useFormula } from './formulas';

type MathSvgProps = {
  tex: string;
  display: boolean;
  fontSize: number;
  color: string;
  /** Shown until the formula is typeset. */
  waiting: ReactNode;
  /** Shown if it can't be typeset. */
  fallback: ReactNode;
  testID: string;
};

/** A formula written in TeX, drawn as a vector graphic. */
export function MathSvg({ tex, display, waiting, fallback, ...drawing }: MathSvgProps) {
  const formula = useFormula(tex, display);
  if (formula === undefined) return waiting;
  return formula ? (
    <FormulaDrawing {...drawing} formula={formula} label={tex} isInline={!display} />
  ) : (
    fallback
  );
}
