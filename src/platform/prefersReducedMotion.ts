/** For animations that a browser runs by itself. Components use `useReduceMotion`. */
export function prefersReducedMotion(): boolean {
  return matchMedia('(prefers-reduced-motion: reduce)').matches;
}
