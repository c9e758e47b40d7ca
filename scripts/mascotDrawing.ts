/** Draws the mascot in a given pose: a bud with three soft petals and a glowing face. */
import { hexToHsl } from '../src/sync/personas/wobbaColors';

export type MascotPose = {
  /** The left, middle and right petals. */
  petals: readonly [Petal, Petal, Petal];
  /** The angle at which it leans over, in degrees. Its foot stays in place. */
  lean: number;
  /** Values above 1 make it taller and slimmer. */
  stretch: number;
  /** The direction of its gaze, from -1 to 1. */
  gaze: { x: number; y: number };
  /** 0 is closed and 1 is open. Larger values open the eyes wide. */
  eyes: number;
  mouth: 'smile' | 'open' | 'none';
};

/** The angle outwards in degrees, and the relative length. */
type Petal = { lean: number; length: number };

/** Coordinates on a square of 100 by 100. */
const FOOT = { x: 50, y: 95 };
/** Centres the whole mascot with its petals at rest. */
const RAISED = 1;
const FACE_Y = 62;
const EYE_X = 15.5;
const HEAD = 'M50 95C23 95 6.5 82 6.5 62C6.5 43 26 32 50 32C74 32 93.5 43 93.5 62C93.5 82 77 95 50 95Z';
const ROOTS = [
  { x: 29, y: 42, side: -1 },
  { x: 50, y: 36, side: 1 },
  { x: 71, y: 42, side: 1 },
];
const PETAL_STEPS = 16;
const PETAL_ROOT_RADIUS = 13;
const PETAL_TIP_RADIUS = 7.6;
/** How much wider the middle of a petal is than that of a straight one. */
const PETAL_BELLY = 1.2;

let drawings = 0;

/** `tiny` omits the details that a few pixels can't show. */
export function mascotSvg(hex: string, pose: MascotPose, tiny = false): string {
  const id = `m${drawings++}`;
  const mix = (share: number, other: string) => `color-mix(in oklab, ${hex} ${share}%, ${other})`;
  const ink = mix(16, '#140d2b');
  const light = mix(72, 'white');
  const slim = 1 / Math.sqrt(pose.stretch);
  const stance = `translate(${FOOT.x} ${FOOT.y - RAISED}) rotate(${pose.lean}) scale(${slim} ${pose.stretch}) translate(${-FOOT.x} ${-FOOT.y})`;
  const x = 50 + pose.gaze.x * 3;
  const y = FACE_Y + pose.gaze.y * 3;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="100%" height="100%" viewBox="0 0 100 100">
<defs>
<filter id="${id}melt" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="2.6"/><feColorMatrix values="1 0 0 0 0 0 1 0 0 0 0 0 1 0 0 0 0 0 16 -7.5"/></filter>
<filter id="${id}soft" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="1.4"/></filter>
<mask id="${id}shape"><g filter="url(#${id}melt)" fill="white"><path d="${HEAD}"/>${petals(pose)}</g></mask>
${gradient(`${id}petals`, [0.05, light], [0.4, shadeOf(hex, 0.055)])}
${gradient(`${id}head`, [0.02, light], [0.35, hex], [0.7, hex], [1, shadeOf(hex, 0.1)])}
${gradient(`${id}face`, [0, mix(8, 'white')], [1, mix(32, 'white')])}
</defs>
<g transform="${stance}">
<g mask="url(#${id}shape)"><rect width="100" height="100" fill="url(#${id}petals)"/>
<path d="${HEAD}" fill="url(#${id}head)" filter="url(#${id}soft)"/>
<ellipse cx="${50 + pose.gaze.x}" cy="${FACE_Y + 3}" rx="33.5" ry="22.5" fill="url(#${id}face)" filter="url(#${id}soft)"/></g>
${tiny ? tinyEyes(ink) : `${eye(x - EYE_X, y, pose, ink)}${eye(x + EYE_X, y, pose, ink)}${mouth(x, y + 8.5, pose, ink)}${cheeks(x, y + 9.5)}`}
</g></svg>`;
}

/** A gradient with its stops from top to bottom. */
function gradient(id: string, ...stops: [offset: number, color: string][]): string {
  const drawn = stops.map(([offset, color]) => `<stop offset="${offset}" stop-color="${color}"/>`).join('');
  return `<linearGradient id="${id}" x1="0" y1="0" x2="0" y2="1">${drawn}</linearGradient>`;
}

/** Darker yellow looks dirty, so shades of warm colours turn towards red, and those of the others towards violet. */
function shadeOf(hex: string, darker: number): string {
  const hue = hexToHsl(hex)?.h ?? 0;
  const isWarm = hue < 75 || hue > 330;
  return `oklch(from ${hex} calc(l - ${darker}) c calc(h + ${isWarm ? -10 : 12}))`;
}

/** Each petal is a row of circles, which the filter melts into one shape with the head. */
function petals({ petals }: MascotPose): string {
  return ROOTS.flatMap(({ x, y, side }, index) => {
    const { lean, length } = petals[index] ?? petals[0];
    const circles: string[] = [];
    let at = { x, y };
    for (let step = 0; step <= PETAL_STEPS; step++) {
      const way = step / PETAL_STEPS;
      const straight = PETAL_ROOT_RADIUS + (PETAL_TIP_RADIUS - PETAL_ROOT_RADIUS) * way;
      const radius = straight + PETAL_BELLY * Math.sin(way * Math.PI);
      circles.push(`<circle cx="${at.x.toFixed(2)}" cy="${at.y.toFixed(2)}" r="${radius.toFixed(2)}"/>`);
      // The tip bends further than the root.
      const angle = (side * lean * (0.6 + way) * Math.PI) / 180;
      const reach = length / PETAL_STEPS;
      at = { x: at.x + Math.sin(angle) * reach, y: at.y - Math.cos(angle) * reach };
    }
    return circles;
  }).join('');
}

function eye(x: number, y: number, { eyes, gaze }: MascotPose, ink: string): string {
  if (eyes < 0.25) {
    return `<path d="M${x - 5.6} ${y + 1}q5.6 3.8 11.2 0" fill="none" stroke="${ink}" stroke-width="2.9" stroke-linecap="round"/>`;
  }
  const open = `<ellipse cx="${x}" cy="${y}" rx="6.2" ry="${8.4 * eyes}" fill="${ink}"/>`;
  if (eyes < 0.7) return open;
  return `${open}<circle cx="${x + 1.8 + gaze.x}" cy="${y + (-3.2 + gaze.y) * eyes}" r="2.5" fill="white"/>`;
}

function tinyEyes(ink: string): string {
  return [-1, 1]
    .map((side) => `<ellipse cx="${50 + side * 16}" cy="${FACE_Y + 2}" rx="7" ry="10" fill="${ink}"/>`)
    .join('');
}

function mouth(x: number, y: number, { mouth }: MascotPose, ink: string): string {
  if (mouth === 'none') return '';
  if (mouth === 'open') return `<ellipse cx="${x}" cy="${y + 1.6}" rx="2.9" ry="3.4" fill="${ink}"/>`;
  return `<path d="M${x - 4.4} ${y}q4.4 4.6 8.8 0" fill="none" stroke="${ink}" stroke-width="2.8" stroke-linecap="round"/>`;
}

function cheeks(x: number, y: number): string {
  return [-1, 1]
    .map((side) => `<ellipse cx="${x + side * 25}" cy="${y}" rx="4.6" ry="3" fill="#ff5f86" opacity=".5"/>`)
    .join('');
}
