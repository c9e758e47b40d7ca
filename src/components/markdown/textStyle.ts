/**
 * What a text style, or a list of them, sets in the end. `StyleSheet.flatten` misses the values of themed styles, which
 * are hidden from listing.
 */
import type { StyleProp, TextStyle } from 'react-native';

export function fontSizeOf(style: StyleProp<TextStyle>, otherwise: number): number {
  const size = lastValue(style, 'fontSize');
  return typeof size === 'number' ? size : otherwise;
}

export function lineHeightOf(style: StyleProp<TextStyle>, otherwise: number): number {
  const height = lastValue(style, 'lineHeight');
  return typeof height === 'number' ? height : otherwise;
}

export function colorOf(style: StyleProp<TextStyle>, otherwise: string): string {
  const color = lastValue(style, 'color');
  return typeof color === 'string' ? color : otherwise;
}

function lastValue(style: unknown, name: keyof TextStyle): unknown {
  if (Array.isArray(style))
    return style.map((part) => lastValue(part, name)).findLast((value) => value != null);
  return style && typeof style === 'object' && name in style ? Reflect.get(style, name) : undefined;
}
