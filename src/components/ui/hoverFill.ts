import { canHover } from '@/platform/canHover';

/** A style under the pointer. Touch screens get none: their browsers would keep it wherever the finger was last. */
export function hoverStyle(style: { backgroundColor?: string; borderColor?: string; opacity?: number }) {
  return { _web: canHover ? { _hover: style } : {} };
}

export function hoverFill(backgroundColor: string) {
  return hoverStyle({ backgroundColor });
}
