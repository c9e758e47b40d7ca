/** The alphabets that are not in the formula font's main file. Characters of all others come from the system's fonts. */
export const ALPHABETS: ReadonlyMap<string, () => Promise<unknown>> = new Map([
  ['calligraphic', () => import('@mathjax/mathjax-newcm-font/js/svg/dynamic/calligraphic.js')],
  ['double-struck', () => import('@mathjax/mathjax-newcm-font/js/svg/dynamic/double-struck.js')],
  ['fraktur', () => import('@mathjax/mathjax-newcm-font/js/svg/dynamic/fraktur.js')],
  ['math', () => import('@mathjax/mathjax-newcm-font/js/svg/dynamic/math.js')],
  ['monospace', () => import('@mathjax/mathjax-newcm-font/js/svg/dynamic/monospace.js')],
  ['sans-serif', () => import('@mathjax/mathjax-newcm-font/js/svg/dynamic/sans-serif.js')],
  ['script', () => import('@mathjax/mathjax-newcm-font/js/svg/dynamic/script.js')],
  ['shapes', () => import('@mathjax/mathjax-newcm-font/js/svg/dynamic/shapes.js')],
]);
