/**
 * What a style, or a list of them, sets in the end. `StyleSheet.flatten` misses the values of themed styles, which are
 * hidden from listing.
 */
export function styleValue(style: unknown, name: string): unknown {
  if (Array.isArray(style))
    return style.map((part) => styleValue(part, name)).findLast((value) => value != null);
  return style && typeof style === 'object' ? Reflect.get(style, name) : undefined;
}
