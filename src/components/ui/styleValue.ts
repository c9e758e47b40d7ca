/**
 * Returns the value that a style, or a list of styles, finally sets. `StyleSheet.flatten` misses the values
 * of themed styles, which are not enumerable.
 */
export function styleValue(style: unknown, name: string): unknown {
  if (Array.isArray(style))
    return style.map((part) => styleValue(part, name)).findLast((value) => value != null);
  return style && typeof style === 'object' ? Reflect.get(style, name) : undefined;
}
