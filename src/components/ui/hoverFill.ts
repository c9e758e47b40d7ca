const canHover = typeof matchMedia === 'function' && matchMedia('(hover: hover)').matches;

/** A background under the pointer. A touch screen's browser would leave it wherever the finger was last. */
export function hoverFill(backgroundColor: string) {
  return { _web: canHover ? { _hover: { backgroundColor } } : {} };
}
