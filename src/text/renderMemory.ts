/**
 * Stands between compiled components and React's own `react/compiler-runtime` (see metro.config.js). The compiler
 * takes `t('settings.title')` for a value that never changes and draws it once for good; here everything that
 * components remember ends with the language, and a component that is drawn again looks its texts up again.
 */
import { c as openMemory } from 'react/compiler-runtime';

declare module 'react/compiler-runtime' {
  // React's types hide it from code that is written by hand.
  export function c(size: number): unknown[];
}

/** What React fills fresh slots with, and the compiled code takes for "not computed yet". */
const EMPTY = Symbol.for('react.memo_cache_sentinel');

let generation = 0;

export function forgetRendered(): void {
  generation += 1;
}

export function c(size: number): unknown[] {
  const slots: unknown[] = openMemory(size + 1);
  if (slots[size] !== generation) {
    slots.fill(EMPTY, 0, size);
    slots[size] = generation;
  }
  return slots;
}
