import type { BlurFillProps } from './BlurFill';

export type { BlurFillProps };

export const canBlur: boolean = false;

/** React Native blurs no backgrounds of its own. */
export function BlurFill(_: BlurFillProps) {
  return null;
}
