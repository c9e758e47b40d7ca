import { MathJaxNewcmFont } from '@mathjax/mathjax-newcm-font/js/svg.js';
import { readLargeText } from '@/platform/largeText';

const NAMES = [
  ...(['calligraphic', 'double-struck', 'fraktur', 'math'] as const),
  ...(['monospace', 'sans-serif', 'script', 'shapes'] as const),
];

/** The alphabets that are not in the formula font's main file. Characters of all others come from the system's fonts. */
export const ALPHABETS: ReadonlyMap<string, () => Promise<unknown>> = new Map(
  NAMES.map((name) => [
    name,
    async () => MathJaxNewcmFont.dynamicSetup('', name, JSON.parse(await readLargeText(name))),
  ]),
);
