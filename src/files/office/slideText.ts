/** The text of a shape: its paragraphs with their sizes and colours, most of which come from the slide's layout or master. */
import { escapeHtml } from './officePage';
import type { SlideColors } from './slideColors';
import { childrenNamed, find, type XmlElement } from './xml';

/**
 * Sources are asked in order, from the shape itself to the farthest ancestor, and the first that
 * names a value wins.
 */
export type TextStyles = {
  /** The shape's own text body, and those from which it inherits. */
  bodies: readonly (XmlElement | undefined)[];
  ofMaster?: XmlElement;
  fontColor?: string | null;
};

/** Font size of a shape that names none, in hundredths of a point. */
const USUAL_SIZE = 1800;
/**
 * Units of the file in one point.
 */
const POINT = 12_700;
const ALIGNMENTS = new Map([
  ['ctr', 'center'],
  ['r', 'right'],
  ['just', 'justify'],
]);
const ANCHORS = new Map([
  ['ctr', 'center'],
  ['b', 'flex-end'],
]);

/**
 * Both results are empty when no paragraph has a run or a field, which lets the caller leave out a
 * shape that has no drawing either.
 */
export function slideText(
  shape: XmlElement,
  { bodies, ofMaster, fontColor }: TextStyles,
  colors: SlideColors,
  slideWidth: number,
): { html: string; css: string } {
  const body = find(shape, 'txBody');
  const paragraphs = childrenNamed(body, 'p');
  if (!paragraphs.some((paragraph) => paragraph.children.some(({ name }) => name === 'r' || name === 'fld')))
    return { html: '', css: '' };

  // `cqw` is a hundredth of the slide's width, so text and insets shrink with the page. 914,400
  // units on a slide of 9,144,000 are 10.000cqw.
  const length = (units: number) => `${((100 * units) / slideWidth).toFixed(3)}cqw`;
  const frames = bodies.map((source) => find(source, 'bodyPr'));
  // An inset of "0" is a text that isn't empty, so it counts as named and stops the search.
  const frameValue = (name: string) => frames.find((frame) => frame?.attributes[name])?.attributes[name];
  const inset = (name: string, usual: number) => length(Number(frameValue(name) ?? usual));
  // Read from the shape's own body alone: a scale of 62500 makes its text 0.625 times as large.
  const shrunk = Number(find(frames[0], 'normAutofit')?.attributes.fontScale ?? 100_000) / 100_000;

  const html = paragraphs.map((paragraph) => {
    const own = find(paragraph, 'pPr');
    // Paragraphs count levels from 0 and the style names from 1, so `lvl="1"` reads `lvl2pPr`.
    // There are nine levels.
    const level = Math.min(9, Number(own?.attributes.lvl ?? 0) + 1);
    const styles = [
      own,
      ...bodies.map((source) => find(source, `lstStyle/lvl${level}pPr`)),
      find(ofMaster, `lvl${level}pPr`),
    ];
    const styleValue = (name: string) => styles.find((style) => style?.attributes[name])?.attributes[name];
    // The paragraph's own properties are left out; run defaults are taken from the inherited
    // levels.
    const fonts = styles.slice(1).map((style) => find(style, 'defRPr'));

    const runs = paragraph.children.map((run) => {
      if (run.name === 'br') return '<br>';
      if (run.name !== 'r' && run.name !== 'fld') return '';
      const looks = [find(run, 'rPr'), ...fonts];
      const value = (name: string) => looks.find((look) => look?.attributes[name])?.attributes[name];
      const color = looks.map((look) => colors(find(look, 'solidFill'))).find((found) => found) ?? fontColor;
      // Hundredths of a point: 1800 are 18 points or 228,600 units, which is 2.500cqw on a slide
      // 9,144,000 wide.
      const size = Number(value('sz') ?? USUAL_SIZE) * shrunk;
      const rules = [
        `font-size:${length((size / 100) * POINT)}`,
        value('b') === '1' && 'font-weight:700',
        value('i') === '1' && 'font-style:italic',
        (value('u') ?? 'none') !== 'none' && 'text-decoration:underline',
        color && `color:${color}`,
      ];
      return `<span style="${rules.filter(Boolean).join(';')}">${escapeHtml(find(run, 't')?.text ?? '')}</span>`;
    });

    // The nearest style that says anything about bullets decides, so a `buNone` in the paragraph
    // hides a bullet of the master.
    const bulletStyle = styles.find(
      (style) => find(style, 'buNone') ?? find(style, 'buChar') ?? find(style, 'buAutoNum'),
    );
    const bullet = find(bulletStyle, 'buNone') ? undefined : find(bulletStyle, 'buChar')?.attributes.char;
    // Breaks alone don't count as text, so such a paragraph gets neither a bullet nor its indent.
    const hasText = runs.some((run) => run.startsWith('<span'));
    // The minimum height keeps an empty paragraph as a visible gap between its neighbours.
    const rules = [
      `text-align:${ALIGNMENTS.get(styleValue('algn') ?? '') ?? 'left'}`,
      `padding-left:${length(Number(styleValue('marL') ?? 0))}`,
      bullet && hasText && `text-indent:${length(Number(styleValue('indent') ?? 0))}`,
      `min-height:${length((USUAL_SIZE / 100) * POINT)}`,
    ];
    // Bullets of symbol fonts are stored as letters, which would show as letters in another font.
    const sign =
      bullet && hasText
        ? `<span style="font-size:${firstSize(runs)}">${/^[\u2010-\u2bff-]/.test(bullet) ? escapeHtml(bullet) : '•'} </span>`
        : '';
    return `<p style="${rules.filter(Boolean).join(';')}">${sign}${runs.join('')}</p>`;
  });

  // The shape is a flex column, so `justify-content` moves the text up and down.
  const anchor = ANCHORS.get(frameValue('anchor') ?? '') ?? 'flex-start';
  // In the order of CSS: top, right, bottom, left.
  const padding = [
    inset('tIns', 45_720),
    inset('rIns', 91_440),
    inset('bIns', 45_720),
    inset('lIns', 91_440),
  ];
  return {
    html: `<div>${html.join('')}</div>`,
    css: `justify-content:${anchor};padding:${padding.join(' ')};`,
  };
}

/**
 * Reads the size back from the finished runs, so that the bullet is as large as the text that it
 * precedes.
 */
function firstSize(runs: readonly string[]): string {
  return /font-size:([^;"]*)/.exec(runs.join(''))?.[1] ?? 'inherit';
}
