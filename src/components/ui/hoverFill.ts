import { canHover } from '@/platform/canHover';

/** A look under the pointer. A touch screen's browser would leave it wherever the finger was last. */
export function hoverStyle(style: { backgroundColor?: string; opacity?: number }) {
  return { _web: canHover ? { _hover: style } : {} };
}

export function hoverFill(backgroundColor: string) {
  return hoverStyle({ backgroundColor });
}
