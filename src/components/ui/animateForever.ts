import { prefersReducedMotion } from '@/platform/prefersReducedMotion';
import { viewElement } from '@/platform/viewElement';

/**
 * Has the browser animate a view without end, off the script's thread, which streaming text needs. Nothing moves for
 * users who ask for less motion. Returns the function that ends it.
 */
export function animateForever(
  view: unknown,
  keyframes: PropertyIndexedKeyframes | Keyframe[],
  timing: KeyframeAnimationOptions,
): (() => void) | undefined {
  if (prefersReducedMotion()) return;
  const animation = viewElement(view)?.animate?.(keyframes, {
    ...timing,
    iterations: Number.POSITIVE_INFINITY,
  });
  return () => animation?.cancel();
}
