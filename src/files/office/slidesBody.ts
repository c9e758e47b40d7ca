/** A presentation as one slide below another. Shapes lie where the presentation puts them; all lengths follow the slide's width. */
import { encodeBase64 } from '@/encryption/base64';
import { admitImageBytes } from '../stream/imageHeaderGate';
import type { OfficePackage } from './officePackage';
import { escapeHtml, restNotice } from './officePage';
import { relatedParts } from './relatedParts';
import { fillRule, type SlideColors, slideColors } from './slideColors';
import { slideText, type TextStyles } from './slideText';
import { childrenNamed, descendants, find, parseXml, type XmlElement } from './xml';

const SLIDES_MAX = 300;
/**
 * For the whole presentation, not for one slide. The shapes of a master count again on every slide
 * that shows them.
 */
const SHAPES_MAX = 20_000;

/**
 * The extension decides the type; a picture with any other extension isn't shown.
 */
const PICTURE_TYPES = new Map([
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['gif', 'image/gif'],
  ['webp', 'image/webp'],
  ['bmp', 'image/bmp'],
  ['svg', 'image/svg+xml'],
]);

/**
 * `container-type` makes the slide the measure for all `cqw` lengths inside it. The outline of a
 * shape is positioned absolutely, and `position: relative` on the text keeps it above that
 * outline.
 */
export const SLIDES_STYLE = `
body { display: flex; flex-direction: column; align-items: center; gap: 16px; padding: 16px; }
.slide { position: relative; width: 100%; max-width: 1100px; overflow: hidden; container-type: inline-size;
  background: #fff; box-shadow: 0 1px 4px rgb(0 0 0 / 25%); line-height: 1.2; }
.shape { position: absolute; box-sizing: border-box; display: flex; flex-direction: column; }
.shape > svg { position: absolute; inset: 0; width: 100%; height: 100%; overflow: visible; }
.shape > div { position: relative; }
.shape p { margin: 0; white-space: pre-wrap; }
.picture { background-repeat: no-repeat; background-size: 100% 100%; }
table { width: 100%; height: 100%; border-collapse: collapse; table-layout: fixed; }
td { padding: 0.4cqw 0.8cqw; border: 1px solid #c9c9ce; vertical-align: top; }
`;

/** A slide, its layout or its master, with the pictures that its shapes use. */
type Part = {
  /**
   * Undefined where the part is absent or has another root. The keys of `pictures` are relation
   * ids, which mean something only within this one part.
   */
  root: XmlElement | undefined;
  pictures: ReadonlyMap<string, string>;
};

/**
 * In the units of the file, before any group has scaled it.
 */
type Frame = { x: number; y: number; width: number; height: number };

/**
 * Draws slide by slide in the order of `sldIdLst`. Each slide leads to its layout, the layout to
 * its master and the master to its theme, all through relations. The pictures are gathered on the
 * way and written once as CSS.
 */
export function slidesBody(document: OfficePackage, endsAt: (place: string) => string): string {
  const presentation = find(parseXml(document.text('ppt/presentation.xml')), 'presentation');
  const size = find(presentation, 'sldSz')?.attributes;
  // `||` also replaces a zero or an unreadable number, which would otherwise end up as a divisor.
  // The fallback is a slide of 4:3.
  const [width, height] = [Number(size?.cx) || 9_144_000, Number(size?.cy) || 6_858_000];
  const parts = relatedParts(document, 'ppt/presentation.xml');
  const pictures = createPictures(document);
  let shapesLeft = SHAPES_MAX;

  const readPart = (path: string, name: string): Part & { relation: (type: string) => string } => {
    const related = relatedParts(document, path);
    // External images are left out, as the page can't load them from the network.
    const images = [...related].filter(([, { type, isExternal }]) => type === 'image' && !isExternal);
    return {
      root: find(parseXml(document.text(path)), name),
      pictures: new Map(images.map(([id, image]) => [id, image.path])),
      relation: (type) => [...related.values()].find((other) => other.type === type)?.path ?? '',
    };
  };
  // Layouts and masters are shared between slides, so they are parsed once. Slides go through
  // `readPart` directly and aren't kept.
  const remembered = new Map<string, ReturnType<typeof readPart>>();
  const readOnce = (path: string, name: string) => {
    const part = remembered.get(path) ?? readPart(path, name);
    remembered.set(path, part);
    return part;
  };

  const slides = descendants(find(presentation, 'sldIdLst'), 'sldId');
  if (slides.length === 0) throw new Error('The presentation has no slides');
  const drawn = slides.slice(0, SLIDES_MAX).map(({ attributes }) => {
    const slide = readPart(parts.get(attributes['r:id'] ?? '')?.path ?? '', 'sld');
    const layout = readOnce(slide.relation('slideLayout'), 'sldLayout');
    const master = readOnce(layout.relation('slideMaster'), 'sldMaster');
    const theme = parseXmlOnce(document, master.relation('theme'));
    // `slideColors` looks for `sldMaster/clrMap` from above, while `master.root` is already the
    // `sldMaster`; this wrapper supplies the missing level.
    const colors = slideColors(theme, {
      name: '',
      attributes: {},
      text: '',
      children: master.root ? [master.root] : [],
    });
    const draw = (part: Part, isOwn: boolean) => {
      // `part` is the one whose shapes are drawn. Their picture ids must be looked up there, even
      // when the slide is another part.
      const context: DrawContext = { part, layout, master, colors, width, height, pictures, isOwn };
      return drawShapes(
        find(part.root, 'cSld/spTree'),
        context,
        { x: 0, y: 0, scaleX: 1, scaleY: 1 },
        () => shapesLeft-- > 0,
      );
    };
    // The master's shapes need the consent of both the slide and the layout. Those of the layout,
    // drawn below, depend on the slide alone.
    const showsMaster = [slide, layout].every(({ root }) => root?.attributes.showMasterSp !== '0');
    // The nearest part with a background that can be drawn wins.
    const background = [slide, layout, master]
      .map((part) => backgroundRule(part, colors, pictures))
      .find((rule) => rule !== '');
    // Later elements lie on top: first the master, then the layout, then the slide's own shapes.
    return `<div class="slide" style="aspect-ratio:${width}/${height};${background ?? ''}">${
      showsMaster ? draw(master, false) : ''
    }${slide.root?.attributes.showMasterSp === '0' ? '' : draw(layout, false)}${draw(slide, true)}</div>`;
  });
  const rest = slides.length > SLIDES_MAX ? restNotice(endsAt(`${SLIDES_MAX}/${slides.length}`)) : '';
  // The rules are complete only now, after all slides are drawn, because drawing a picture is what
  // adds its rule.
  return `<style>${pictures.style()}</style>${drawn.join('')}${rest}`;
}

type Pictures = ReturnType<typeof createPictures>;

/** Each picture stands once in the page, however many slides show it. */
function createPictures(document: OfficePackage) {
  // Null marks a picture that was tried and can't be shown, so it isn't unpacked and checked
  // again.
  const classes = new Map<string, string | null>();
  const rules: string[] = [];
  return {
    classOf(path: string): string | null {
      const known = classes.get(path);
      if (known !== undefined) return known;
      const type = PICTURE_TYPES.get(path.slice(path.lastIndexOf('.') + 1).toLowerCase());
      const bytes = type && document.bytes(path);
      const isShown = !!bytes && admitImageBytes(bytes).ok;
      // Numbered by the rules written so far, so refused pictures leave no gaps.
      const name = isShown ? `i${rules.length}` : null;
      if (isShown) rules.push(`.${name}{background-image:url(data:${type};base64,${encodeBase64(bytes)})}`);
      classes.set(path, name);
      return name;
    },
    style: () => rules.join(''),
  };
}

/**
 * Parsed themes by path. The weak key lets them go together with their document.
 */
const themes = new WeakMap<OfficePackage, Map<string, XmlElement>>();

function parseXmlOnce(document: OfficePackage, path: string): XmlElement {
  const read = themes.get(document) ?? new Map<string, XmlElement>();
  themes.set(document, read);
  const element = read.get(path) ?? parseXml(document.text(path));
  read.set(path, element);
  return element;
}

function backgroundRule({ root, pictures }: Part, colors: SlideColors, known: Pictures): string {
  // The fill stands either in `bgPr` or as the colour of a `bgRef`. An empty result sends the
  // caller on to the layout and then to the master.
  const background = find(root, 'cSld/bg');
  const properties = find(background, 'bgPr');
  const image = known.classOf(
    pictures.get(find(properties, 'blipFill/blip')?.attributes['r:embed'] ?? '') ?? '',
  );
  // Background pictures are not drawn: the colour of the layout or the master shows instead.
  const fill = fillRule(properties, colors) || colors(find(background, 'bgRef'));
  return fill && !image ? `background:${fill};` : '';
}

type DrawContext = {
  part: Part;
  layout: Part;
  master: Part;
  colors: SlideColors;
  width: number;
  height: number;
  pictures: Pictures;
  /** Whether these are the slide's own shapes. Placeholders of a layout or a master are left out. */
  isOwn: boolean;
};

/**
 * Takes the coordinates of a group's children to those of the slide: x becomes `transform.x + x *
 * scaleX`.
 */
type Transform = { x: number; y: number; scaleX: number; scaleY: number };

function drawShapes(
  tree: XmlElement | undefined,
  context: DrawContext,
  transform: Transform,
  mayDraw: () => boolean,
): string {
  return (tree?.children ?? [])
    .map((shape): string => {
      // Asked for every child, even one that draws nothing, so the limit also bounds the walk
      // through nested groups.
      if (!mayDraw()) return '';
      switch (shape.name) {
        case 'AlternateContent':
          // Of the alternatives just the fallback is drawn, with the same transform, as it adds no
          // coordinates of its own.
          return drawShapes(find(shape, 'Fallback'), context, transform, mayDraw);
        case 'grpSp':
          return drawShapes(shape, context, groupTransform(shape, transform), mayDraw);
        case 'sp':
        case 'cxnSp':
          return drawShape(shape, context, transform);
        case 'pic':
          return drawPicture(shape, context, transform);
        case 'graphicFrame':
          return drawTable(shape, context, transform);
        default:
          return '';
      }
    })
    .join('');
}

/**
 * Children have their own coordinates, in which `chOff` and `chExt` describe the group's box. With
 * the group at x 1000 and 2000 wide, and an inner box at 200 and 4000 wide, the scale is 0.5 and
 * the new x is 900. A child at 200 then lands at 900 + 100 = 1000, the group's left edge. Nested
 * groups multiply their scales.
 */
function groupTransform(group: XmlElement, outer: Transform): Transform {
  const frame = find(group, 'grpSpPr/xfrm');
  const inner = boxOf(frame, 'chOff', 'chExt');
  const own = boxOf(frame);
  // Without both boxes there is nothing to scale by, so the children are placed as if they stood
  // outside the group.
  if (!inner || !own) return outer;
  const scaleX = own.width / (inner.width || 1);
  const scaleY = own.height / (inner.height || 1);
  return {
    x: outer.x + (own.x - inner.x * scaleX) * outer.scaleX,
    y: outer.y + (own.y - inner.y * scaleY) * outer.scaleY,
    scaleX: outer.scaleX * scaleX,
    scaleY: outer.scaleY * scaleY,
  };
}

/**
 * A placeholder on a slide often states little more than its role. Place and text styles then come
 * from the matching shape of the layout, and after that from the master's.
 */
function drawShape(shape: XmlElement, context: DrawContext, transform: Transform): string {
  const { layout, master, colors, isOwn, width } = context;
  const placeholder = find(shape, 'nvSpPr/nvPr/ph');
  if (placeholder && !isOwn) return '';
  const models = placeholder ? [findModel(layout, placeholder), findModel(master, placeholder)] : [];
  const sources = [shape, ...models];
  // The first complete box wins as a whole; place and size are not mixed from different sources.
  const frame = sources.map((source) => boxOf(find(source, 'spPr/xfrm'))).find((box) => box !== null);
  if (!frame) return '';

  const properties = find(shape, 'spPr');
  const styles: TextStyles = {
    bodies: sources.map((source) => find(source, 'txBody')),
    ofMaster: find(master.root, `txStyles/${textStyleName(placeholder)}`),
    fontColor: colors(find(shape, 'style/fontRef')),
  };
  const text = slideText(shape, styles, colors, width);
  const drawing = outline(shape, properties, colors, frame, width);
  // Drops shapes with nothing to see, such as a placeholder that was left empty.
  if (!text.html && !drawing) return '';
  const place = placeRule(frame, context, transform, find(properties, 'xfrm'));
  return `<div class="shape" style="${place}${text.css}">${drawing}${text.html}</div>`;
}

/** The placeholder of a layout or a master from which a slide's shape inherits its place and look. */
function findModel({ root }: Part, { attributes }: XmlElement): XmlElement | undefined {
  // A placeholder without a type counts as body text.
  const { idx, type = 'body' } = attributes;
  const models = childrenNamed(find(root, 'cSld/spTree'), 'sp');
  const holds = (model: XmlElement) => find(model, 'nvSpPr/nvPr/ph')?.attributes;
  // Any two kinds of title match each other, such as `title` and `ctrTitle`.
  const sameType = (other: string | undefined) =>
    other === type ||
    (/title/i.test(type) && /title/i.test(other ?? '')) ||
    (type === 'body' && other === undefined);
  // The index is the exact link, so it is tried on all shapes before the type, which several of
  // them may share.
  return (
    models.find((model) => idx !== undefined && holds(model)?.idx === idx) ??
    models.find((model) => holds(model) && sameType(holds(model)?.type))
  );
}

function textStyleName(placeholder: XmlElement | undefined): string {
  if (!placeholder) return 'otherStyle';
  return /title/i.test(placeholder.attributes.type ?? '') ? 'titleStyle' : 'bodyStyle';
}

function outline(
  shape: XmlElement,
  properties: XmlElement | undefined,
  colors: SlideColors,
  { width, height }: Frame,
  slideWidth: number,
): string {
  const style = find(shape, 'style');
  const hasNoFill = find(properties, 'noFill') !== undefined;
  // An explicit `noFill` must also block the fill of the shape's style, hence the check before
  // both.
  const fill = hasNoFill ? '' : fillRule(properties, colors) || colors(find(style, 'fillRef')) || '';
  const line = find(properties, 'ln');
  const stroke = find(line, 'noFill')
    ? null
    : (colors(find(line, 'solidFill')) ?? colors(find(style, 'lnRef')));
  if (!fill && !stroke) return '';
  const kind = find(properties, 'prstGeom')?.attributes.prst ?? '';
  const isLine = shape.name === 'cxnSp' || kind === 'line';
  // SVG can't use CSS gradients, so such a fill is drawn as a rectangle behind the shape.
  const isGradient = fill.startsWith('linear');
  // In hundredths of the slide's width. A line that states no width gets 9525 units, about
  // 0.104cqw on a slide of 9,144,000.
  const strokeWidth = ((Number(line?.attributes.w) || 9525) / slideWidth) * 100;
  // The drawing is stretched to its box, and without `non-scaling-stroke` the line would be
  // stretched along with it.
  const look = `fill="${isLine || isGradient || !fill ? 'none' : fill}" style="stroke:${stroke ?? 'none'};stroke-width:${strokeWidth}cqw" vector-effect="non-scaling-stroke"`;
  // A level or upright line has no height or width, and SVG draws nothing in a `viewBox` with a
  // side of zero.
  const [w, h] = [width || 1, height || 1];
  // A line runs from corner to corner of its box; other directions come from the flips in
  // `placeRule`. Preset forms other than the ellipse become rectangles.
  const drawing = isLine
    ? `<path d="M0 0L${width} ${height}" ${look}/>`
    : kind === 'ellipse'
      ? `<ellipse cx="${w / 2}" cy="${h / 2}" rx="${w / 2}" ry="${h / 2}" ${look}/>`
      : `<path d="${customPath(properties, w, h) ?? `M0 0H${w}V${h}H0Z`}" ${look}/>`;
  const ground = isGradient ? `<div style="position:absolute;inset:0;background:${fill}"></div>` : '';
  return `${ground}<svg viewBox="0 0 ${w} ${h}" preserveAspectRatio="none">${drawing}</svg>`;
}

const PATH_LETTERS = new Map([
  ['moveTo', 'M'],
  ['lnTo', 'L'],
  ['cubicBezTo', 'C'],
  ['quadBezTo', 'Q'],
  ['close', 'Z'],
]);

/** Null for a path with arcs or formulas, which are not supported. */
function customPath(properties: XmlElement | undefined, width: number, height: number): string | null {
  const path = find(properties, 'custGeom/pathLst/path');
  if (!path) return null;
  // A path has a coordinate system of its own: one 21,600 wide in a shape of 43,200 is scaled by
  // 2. Without a stated size, its points are taken as units of the shape.
  const scaleX = width / (Number(path.attributes.w) || width);
  const scaleY = height / (Number(path.attributes.h) || height);
  const steps = path.children.map((step) => {
    const letter = PATH_LETTERS.get(step.name);
    const points = childrenNamed(step, 'pt').map(
      ({ attributes }) => [Number(attributes.x) * scaleX, Number(attributes.y) * scaleY] as const,
    );
    // `close` has no points and passes as a bare "Z". A step without a letter, or with a point
    // that isn't a number, gives null.
    return letter && points.flat().every(Number.isFinite) ? letter + points.flat().join(' ') : null;
  });
  // One unsupported step discards the whole path, and the caller draws a rectangle instead of a
  // torn outline.
  return steps.includes(null) ? null : steps.join('');
}

function drawPicture(shape: XmlElement, context: DrawContext, transform: Transform): string {
  const frame = boxOf(find(shape, 'spPr/xfrm'));
  const path = context.part.pictures.get(find(shape, 'blipFill/blip')?.attributes['r:embed'] ?? '');
  const name = path && context.pictures.classOf(path);
  if (!frame || !name) return '';
  const { l, t, r, b } = find(shape, 'blipFill/srcRect')?.attributes ?? {};
  // The cuts are stored in 100,000ths of the picture's side: 25000 cuts off a quarter.
  const [left = 0, top = 0, right = 0, bottom = 0] = [l, t, r, b].map((cut) => Number(cut ?? 0) / 100_000);
  // Enlarges the background until the kept part fills the box, then shifts it. A quarter cut from
  // both sides gives a size of 200% at 50%; a fifth cut from the left alone gives 125% at 100%.
  // The floor of 0.01 prevents a division by zero when the cuts take everything.
  const crop = (before: number, after: number) => ({
    size: `${100 / Math.max(0.01, 1 - before - after)}%`,
    place: `${before + after ? (100 * before) / (before + after) : 0}%`,
  });
  const [x, y] = [crop(left, right), crop(top, bottom)];
  const isCut = [left, top, right, bottom].some((cut) => cut !== 0);
  // Overrides the size in `.picture`, which shows the picture whole.
  const part = isCut ? `background-size:${x.size} ${y.size};background-position:${x.place} ${y.place};` : '';
  const { descr = '' } = find(shape, 'nvPicPr/cNvPr')?.attributes ?? {};
  const place = placeRule(frame, context, transform, find(shape, 'spPr/xfrm'));
  return `<div role="img" aria-label="${escapeHtml(descr)}" class="shape picture ${name}" style="${place}${part}"></div>`;
}

function drawTable(shape: XmlElement, context: DrawContext, transform: Transform): string {
  const frame = boxOf(find(shape, 'xfrm'));
  const table = find(shape, 'graphic/graphicData/tbl');
  if (!frame || !table) return '';
  const { colors, width } = context;
  // Widths are shares of the frame, so the columns follow the slide when it is scaled.
  const columns = childrenNamed(find(table, 'tblGrid'), 'gridCol').map(
    ({ attributes }) => `<col style="width:${(100 * Number(attributes.w)) / (frame.width || 1)}%">`,
  );
  const rows = childrenNamed(table, 'tr').map((row) => {
    const cells = childrenNamed(row, 'tc').map((cell) => {
      const { gridSpan, rowSpan, hMerge, vMerge } = cell.attributes;
      // Cells swallowed by a merge still stand in the row. They must not be drawn, as the first
      // cell already spans their place.
      if (hMerge || vMerge) return '';
      // The text of a cell inherits nothing from a layout or a master, so its own body is the
      // single source.
      const { html } = slideText(cell, { bodies: [find(cell, 'txBody')] }, colors, width);
      const fill = fillRule(find(cell, 'tcPr'), colors);
      const span = `rowspan="${Number(rowSpan) || 1}" colspan="${Number(gridSpan) || 1}"`;
      return `<td ${span}${fill ? ` style="background:${fill}"` : ''}>${html}</td>`;
    });
    return `<tr>${cells.join('')}</tr>`;
  });
  return `<div class="shape" style="${placeRule(frame, context, transform)}"><table>${columns.join('')}${rows.join('')}</table></div>`;
}

/**
 * A missing element or attribute turns into NaN and makes the whole box null. Zeros are kept,
 * since lines have boxes without height or width.
 */
function boxOf(frame: XmlElement | undefined, start = 'off', extent = 'ext'): Frame | null {
  const [from, size] = [find(frame, start)?.attributes, find(frame, extent)?.attributes];
  const box = { x: Number(from?.x), y: Number(from?.y), width: Number(size?.cx), height: Number(size?.cy) };
  return Object.values(box).every(Number.isFinite) ? box : null;
}

/**
 * Percentages of the slide: x 2,286,000 on a width of 9,144,000 is 25.000%. `turn` is passed apart
 * from the frame because the box may be inherited, while the rotation is the shape's own.
 */
function placeRule(
  frame: Frame,
  { width, height }: DrawContext,
  { x, y, scaleX, scaleY }: Transform,
  turn?: XmlElement,
): string {
  const part = (length: number, whole: number) => `${((100 * length) / whole).toFixed(3)}%`;
  const { rot, flipH, flipV } = turn?.attributes ?? {};
  // Stored in 60,000ths of a degree, so 5,400,000 is a quarter turn.
  const angle = Number(rot ?? 0) / 60_000;
  // CSS applies the list from right to left: the shape is flipped first and rotated afterwards.
  // The other order would turn a shape with a single flip the wrong way.
  const turns = [
    angle ? `rotate(${angle}deg)` : '',
    flipH === '1' ? 'scaleX(-1)' : '',
    flipV === '1' ? 'scaleY(-1)' : '',
  ];
  const moved = turns.join('') ? `transform:${turns.join('')};` : '';
  return `left:${part(x + frame.x * scaleX, width)};top:${part(y + frame.y * scaleY, height)};width:${part(frame.width * scaleX, width)};height:${part(frame.height * scaleY, height)};${moved}`;
}
