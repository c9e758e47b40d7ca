/** Completes a language's table with the English texts that it lacks. Neither table is changed. */
import { en } from './en';
import type { TextTable } from './textTable';

export function withEnglishFallback(table: TextTable): TextTable {
  return merge(en, table);
}

function merge(base: TextTable, over: TextTable): TextTable {
  const merged = { ...base, ...over };
  for (const [step, value] of Object.entries(over)) {
    const covered = Object.hasOwn(base, step) ? base[step] : undefined;
    if (typeof covered === 'object' && typeof value === 'object') merged[step] = merge(covered, value);
  }
  return merged;
}
