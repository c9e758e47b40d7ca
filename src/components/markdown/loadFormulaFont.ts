export async function loadFormulaFont(): Promise<void> {
  await import('@mathjax/mathjax-newcm-font/js/svg.js');
}
