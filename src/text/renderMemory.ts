/**
 * Stands between compiled components and React's own `react/compiler-runtime` (see metro.config.js and
 * scripts/webConfig.mjs). The compiler takes `t('settings.title')` for a constant and computes it only once, and
 * `formatDay(createdAt)` once for each value. Here, a change of language, day or time zone empties the cache of every
 * compiled component and hook, and renders each of them again.
 */
import { createContext, use } from 'react';
import { c as openMemory } from 'react/compiler-runtime';

declare module 'react/compiler-runtime' {
  // React's types hide it from code that is written by hand.
  export function c(size: number): unknown[];
}

/** What React fills fresh slots with, and the compiled code takes for "not computed yet". */
const EMPTY = Symbol.for('react.memo_cache_sentinel');

/** Its value changes with the texts. A context costs a long list less than a subscription in each component. */
export const TextsContext = createContext<unknown>(null);

let generation = 0;

export function forgetRendered(): void {
  generation += 1;
}

export function c(size: number): unknown[] {
  use(TextsContext);
  const slots: unknown[] = openMemory(size + 1);
  if (slots[size] !== generation) {
    slots.fill(EMPTY, 0, size);
    slots[size] = generation;
  }
  return slots;
}
