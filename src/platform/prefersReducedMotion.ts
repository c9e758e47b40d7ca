/** For what a browser animates by itself. Components ask `useReduceMotion`. */
export function prefersReducedMotion(): boolean {
  return matchMedia('(prefers-reduced-motion: reduce)').matches;
}
