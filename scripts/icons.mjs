/**
 * Writes the shapes of the app's icons into src/components/ui/icons/shapes/, and separately those of all other icons in
 * the ionicons package, which plugins and the user may name. To add an icon to the app, put its name into
 * iconNames.json there and run `node scripts/icons.mjs`.
 */
import { spawnSync } from 'node:child_process';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';

const ICONS = 'src/components/ui/icons';
const DRAWINGS = 'node_modules/ionicons/dist/svg';

const used = JSON.parse(readFileSync(`${ICONS}/iconNames.json`, 'utf8'));
const usedNames = new Set(Object.values(used).flat());
const other = readdirSync(DRAWINGS)
  .map((file) => file.replace('.svg', ''))
  .filter((name) => !usedNames.has(name));

for (const [group, names] of Object.entries({ ...used, other })) {
  const shapes = [...names].sort().map((name) => `'${name}': ${JSON.stringify(iconShape(name))},`);
  writeFileSync(
    `${ICONS}/shapes/${group}.ts`,
    `/** Written by scripts/icons.mjs. */
    import type { IconShape } from '../iconShapes';

    export const ${group}Icons = { ${shapes.join('\n')} } satisfies Record<string, IconShape>;`,
  );
}
spawnSync('node_modules/.bin/biome', ['check', '--write', ICONS], { stdio: 'inherit' });

/** Joins the elements of a drawing into one path for each stroke width. Width 0 stands for filled shapes. */
function iconShape(name) {
  const paths = new Map();
  const add = (strokeWidth, path) => paths.set(strokeWidth, (paths.get(strokeWidth) ?? '') + path);
  const drawing = readFileSync(`${DRAWINGS}/${name}.svg`, 'utf8');
  const isUnfilled = /^<svg[^>]* fill="none"/.test(drawing);
  for (const [, element, text] of drawing.matchAll(/<(?!svg)(\w+)([^>]*)>/g)) {
    const attributes = Object.fromEntries(
      Array.from(text.matchAll(/([\w-]+)="(.*?)"/g), ([, ...pair]) => pair),
    );
    const path = elementPath(element, attributes);
    if (!isUnfilled && attributes.fill !== 'none') add(0, path);
    if (attributes.stroke) add(Number.parseFloat(attributes['stroke-width']), path);
  }
  return [...paths];
}

function elementPath(element, attributes) {
  const [cx, cy, r, rx, ry, x, y, width, height] = 'cx cy r rx ry x y width height'
    .split(' ')
    .map((name) => Number(attributes[name] ?? 0));
  switch (element) {
    case 'path':
      // A relative first command would start at the end of the previous path.
      return attributes.d.replace(/^m/, 'M0 0m');
    case 'circle':
      return ellipse(cx, cy, r, r);
    case 'ellipse':
      return ellipse(cx, cy, rx, ry);
    case 'rect':
      return rectangle(x, y, width, height, rx);
    default:
      throw new Error(`No rule turns <${element}> into a path.`);
  }
}

function ellipse(x, y, rx, ry) {
  return `M${x - rx} ${y}a${rx} ${ry} 0 1 1 ${2 * rx} 0a${rx} ${ry} 0 1 1 ${-2 * rx} 0z`;
}

function rectangle(x, y, width, height, radius) {
  const corner = (toX, toY) => `a${radius} ${radius} 0 0 1 ${toX * radius} ${toY * radius}`;
  const [across, down] = [width - 2 * radius, height - 2 * radius];
  return `M${x + radius} ${y}h${across}${corner(1, 1)}v${down}${corner(-1, 1)}h${-across}${corner(-1, -1)}v${-down}${corner(1, -1)}z`;
}
