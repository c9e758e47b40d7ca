/** Reads the values that result from all styles of a text. */
import type { StyleProp, TextStyle } from 'react-native';
import { styleValue } from '@/components/ui/styleValue';

export function fontSizeOf(style: StyleProp<TextStyle>, otherwise: number): number {
  const size = styleValue(style, 'fontSize');
  return typeof size === 'number' ? size : otherwise;
}

export function lineHeightOf(style: StyleProp<TextStyle>, otherwise: number): number {
  const height = styleValue(style, 'lineHeight');
  return typeof height === 'number' ? height : otherwise;
}

export function colorOf(style: StyleProp<TextStyle>, otherwise: string): string {
  const color = styleValue(style, 'color');
  return typeof color === 'string' ? color : otherwise;
}

/** Browsers have this role, but React Native's types don't, and phones ignore it. */
export const CODE_ROLE: object = { role: 'code' };
