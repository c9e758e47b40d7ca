/** Typesets formulas. This module is large, and loads when a formula is first shown. */

import { MathJaxNewcmFont } from '@mathjax/mathjax-newcm-font/js/svg.js';
import type { LiteElement, LiteNode } from '@mathjax/src/js/adaptors/lite/Element.js';
import { LiteText } from '@mathjax/src/js/adaptors/lite/Text.js';
import { liteAdaptor } from '@mathjax/src/js/adaptors/liteAdaptor.js';
import { RegisterHTMLHandler } from '@mathjax/src/js/handlers/html.js';
import { TeX } from '@mathjax/src/js/input/tex.js';
import '@mathjax/src/js/input/tex/ams/AmsConfiguration.js';
import '@mathjax/src/js/input/tex/amscd/AmsCdConfiguration.js';
import '@mathjax/src/js/input/tex/base/BaseConfiguration.js';
import '@mathjax/src/js/input/tex/boldsymbol/BoldsymbolConfiguration.js';
import '@mathjax/src/js/input/tex/braket/BraketConfiguration.js';
import '@mathjax/src/js/input/tex/cancel/CancelConfiguration.js';
import '@mathjax/src/js/input/tex/cases/CasesConfiguration.js';
import '@mathjax/src/js/input/tex/color/ColorConfiguration.js';
import '@mathjax/src/js/input/tex/enclose/EncloseConfiguration.js';
import '@mathjax/src/js/input/tex/extpfeil/ExtpfeilConfiguration.js';
import '@mathjax/src/js/input/tex/gensymb/GensymbConfiguration.js';
import '@mathjax/src/js/input/tex/mathtools/MathtoolsConfiguration.js';
import '@mathjax/src/js/input/tex/textmacros/TextMacrosConfiguration.js';
import '@mathjax/src/js/input/tex/units/UnitsConfiguration.js';
import '@mathjax/src/js/input/tex/upgreek/UpgreekConfiguration.js';
import { mathjax } from '@mathjax/src/js/mathjax.js';
import { SVG } from '@mathjax/src/js/output/svg.js';
import { ALPHABETS } from './formulaAlphabets';

/** A drawing in the current colour. The sizes are in em; `depth` is how far it reaches below the text's baseline. */
export type Formula = { svg: string; width: number; height: number; depth: number };

/** No package that links, loads, runs scripts or defines commands for later formulas. */
const PACKAGES = [
  'base',
  'ams',
  'amscd',
  'boldsymbol',
  'braket',
  'cancel',
  'cases',
  'color',
  'enclose',
  'extpfeil',
  'gensymb',
  'mathtools',
  'textmacros',
  'units',
  'upgreek',
];

/** Typesetting can't be interrupted. Its time grows with the symbols, and with the square of their nesting. */
const SYMBOLS_MAX = 3000;
const NESTING_MAX = 24;
const UNITS_PER_EM = 1000;
/** A taller formula is made of blanks, and would only push the conversation out of sight. */
const HEIGHT_MAX_EM = 300;
const SVG_NAMESPACE = 'http://www.w3.org/2000/svg';

const adaptor = liteAdaptor();
RegisterHTMLHandler(adaptor);
mathjax.asyncLoad = (file: string) => ALPHABETS.get(file.replace(/^.*\/|\.js$/g, ''))?.();

/** The font without the tables of all the other alphabets, which would take most of the start-up time. */
class FormulaFont extends MathJaxNewcmFont {
  protected static override dynamicFiles = Object.fromEntries(
    Object.entries(MathJaxNewcmFont.dynamicFiles).filter(([name]) => ALPHABETS.has(name)),
  );
}

/** Created with the first formula, in a task after the one that loads this module. */
let output: object | undefined;
const newOutput = () =>
  new SVG({
    fontData: FormulaFont,
    fontCache: 'none',
    displayOverflow: 'overflow',
    linebreaks: { inline: false },
  });

/** Rejects if the source is not a formula, or is too large. */
export async function typesetTex(tex: string, display: boolean): Promise<Formula> {
  if (isTooLarge(tex)) throw new Error('The formula is too large');
  // Each formula gets its own parser, since its definitions and numbers must not affect the next one.
  const input = new TeX({
    packages: PACKAGES,
    tags: 'none',
    formatError: (_: unknown, error: Error) => {
      throw error;
    },
  });
  output ??= newOutput();
  const page = mathjax.document('', { InputJax: input, OutputJax: output });
  const container: LiteElement = await page.convertPromise(withoutNumbers(tex), { display });
  const root = container.children.find((child): child is LiteElement => child.kind === 'svg');
  const box = String(root?.attributes.viewBox).split(' ').map(Number);
  const [, top = 0, width = 0, height = 0] = box;
  if (!root || !box.every(Number.isFinite)) throw new Error('The formula has no size');
  if (height > HEIGHT_MAX_EM * UNITS_PER_EM) throw new Error('The formula is too high');
  return {
    svg: `<svg xmlns="${SVG_NAMESPACE}" width="100%" height="100%" viewBox="${box.join(' ')}">${markupOf(root.children)}</svg>`,
    width: width / UNITS_PER_EM,
    height: height / UNITS_PER_EM,
    depth: (top + height) / UNITS_PER_EM,
  };
}

function isTooLarge(tex: string): boolean {
  if (tex.length > SYMBOLS_MAX * 10) return true;
  let nesting = 0;
  let deepest = 0;
  for (const [step] of tex.matchAll(/\\(?:left|right|begin|end)(?![A-Za-z])|\\.|[{}]/gs)) {
    if (step === '{' || step === '\\left' || step === '\\begin') nesting++;
    else if (step === '}' || step === '\\right' || step === '\\end') nesting--;
    deepest = Math.max(deepest, nesting);
  }
  const symbols = tex.replace(/\\[A-Za-z]+/g, '.').replace(/[\s{}&^_]/g, '');
  return deepest > NESTING_MAX || symbols.length > SYMBOLS_MAX;
}

/** Puts an equation's number right after the formula, since a number at the margin needs a page's width. */
function withoutNumbers(tex: string): string {
  return tex
    .replace(/\\label\s*\{[^{}]*\}/g, '')
    .replace(/\\tag\s*\{([^{}]*)\}/g, '\\qquad\\text{($1)}')
    .replace(/\\bm(?![A-Za-z])/g, '\\boldsymbol');
}

const ELEMENTS = new Set(['svg', 'g', 'path', 'rect', 'line', 'ellipse', 'polygon', 'text']);
const ATTRIBUTES = new Set(
  (
    'd transform x y x1 y1 x2 y2 cx cy rx ry points width height viewBox preserveAspectRatio ' +
    'fill stroke stroke-width stroke-dasharray font-size font-family font-style font-weight'
  ).split(' '),
);
const LINE_WIDTH = 70;

/**
 * Keeps only what draws. The typesetter also passes on links and styles from the formula, and the result becomes part
 * of the app's own page.
 */
function markupOf(nodes: readonly LiteNode[]): string {
  return nodes
    .map((node) => {
      if (node instanceof LiteText) return escaped(node.value);
      const inner = markupOf(node.children);
      if (!ELEMENTS.has(node.kind)) return inner;
      const attributes = attributesOf(node);
      return node.kind === 'g' && !attributes ? inner : `<${node.kind}${attributes}>${inner}</${node.kind}>`;
    })
    .join('');
}

function attributesOf({ attributes }: LiteElement): string {
  // The lines of a table get their width from a style sheet that is not used here.
  const isTableLine = 'data-line' in attributes || 'data-frame' in attributes;
  const all = Object.entries({
    ...attributes,
    ...(isTableLine && { 'stroke-width': LINE_WIDTH, fill: 'none' }),
  });
  return all
    .filter(([name, value]) => ATTRIBUTES.has(name) && !/url|[\\@]/i.test(String(value)))
    .map(([name, value]) => ` ${name}="${escaped(String(value))}"`)
    .join('');
}

function escaped(text: string): string {
  return text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
}
