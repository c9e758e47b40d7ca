import { readLargeText } from '@/platform/largeText';

/** The font's module has no characters on phones. */
export async function loadFormulaFont(): Promise<void> {
  const [{ MathJaxNewcmFont }, characters] = await Promise.all([
    import('@mathjax/mathjax-newcm-font/js/svg.js'),
    readLargeText('formulaFont'),
  ]);
  Object.assign(MathJaxNewcmFont, { defaultChars: JSON.parse(characters) });
}
