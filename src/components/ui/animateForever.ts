import { prefersReducedMotion } from '@/platform/prefersReducedMotion';
import { viewElement } from '@/platform/viewElement';

/**
 * Animates a view endlessly by the browser itself, off the main thread, which streaming text needs. With
 * reduced motion, nothing moves. Returns the function that ends the animation.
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
