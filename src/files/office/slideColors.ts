/** The colours of a presentation, most of which refer to its theme. */
import { childrenNamed, find, type XmlElement } from './xml';

export type SlideColors = (fill: XmlElement | undefined) => string | null;

/**
 * Used where the master's own colour map doesn't name the colour.
 */
const MEANINGS = new Map([
  ['bg1', 'lt1'],
  ['tx1', 'dk1'],
  ['bg2', 'lt2'],
  ['tx2', 'dk2'],
]);

/** Reads a fill, such as `solidFill`, as a colour of CSS; null for none. */
export function slideColors(theme: XmlElement, master: XmlElement): SlideColors {
  const scheme = find(theme, 'theme/themeElements/clrScheme');
  const map = find(master, 'sldMaster/clrMap')?.attributes ?? {};

  const baseOf = ({ name, attributes: { val = '', lastClr } }: XmlElement): string | null => {
    if (name === 'srgbClr') return hex(val);
    if (name === 'sysClr') return hex(lastClr);
    if (name !== 'schemeClr') return null;
    // The master's map goes first, then the usual meaning, then the name itself, as for `accent1`.
    // `lastClr` is preferred because the `val` of a system colour is a name, not a hex value.
    const member = map[val] ?? MEANINGS.get(val) ?? val;
    const named = find(scheme, member)?.children[0];
    return hex(named?.attributes.lastClr ?? named?.attributes.val);
  };

  return (fill) => {
    const color = fill?.children.find(({ name }) => name.endsWith('Clr'));
    let css = color && baseOf(color);
    if (!color || !css) return null;
    // Each change wraps the result of those before it, so their order counts. `lumMod` of 75000 on
    // FF0000 gives `color-mix(in srgb,#FF0000 75%,#000)`.
    for (const { name, attributes } of color.children) {
      const percent = Number(attributes.val) / 1000;
      // Also skips children without a number, as NaN fails both comparisons.
      if (!(percent >= 0 && percent <= 100)) continue;
      if (name === 'lumMod' || name === 'shade') css = mixed(css, percent, '#000');
      if (name === 'lumOff') css = mixed(css, 100 - percent, '#fff');
      if (name === 'tint') css = mixed(css, percent, '#fff');
      if (name === 'alpha') css = mixed(css, percent, 'transparent');
    }
    return css;
  };
}

/** The CSS background for the fill in a shape's properties, or an empty text. */
export function fillRule(properties: XmlElement | undefined, colors: SlideColors): string {
  const solid = colors(find(properties, 'solidFill'));
  if (solid) return solid;
  const gradient = find(properties, 'gradFill');
  const stops = childrenNamed(find(gradient, 'gsLst'), 'gs').flatMap((stop) => {
    const color = colors(stop);
    return color ? [`${color} ${Number(stop.attributes.pos) / 1000}%`] : [];
  });
  // A gradient of CSS needs two stops; those whose colour can't be read were dropped above.
  if (stops.length < 2) return '';
  // The file counts in 60,000ths of a degree from left to right, CSS from bottom to top, hence the
  // 90. An `ang` of 5,400,000 becomes 180deg, which runs downwards.
  const angle = Number(find(gradient, 'lin')?.attributes.ang ?? 0) / 60_000 + 90;
  return `linear-gradient(${angle}deg,${stops.join(',')})`;
}

function mixed(color: string, percent: number, other: string): string {
  return `color-mix(in srgb,${color} ${percent}%,${other})`;
}

/**
 * Lets nothing but six hex digits through, so no other text of the document gets into the CSS as a
 * colour.
 */
function hex(value: string | undefined): string | null {
  return value && /^[\da-f]{6}$/i.test(value) ? `#${value}` : null;
}
