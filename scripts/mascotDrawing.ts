/** Draws the mascot, and says how it moves: a bud with three soft petals and a face that glows. */

export type MascotPose = {
  /** Of the left, middle and right petal. */
  petals: readonly [Petal, Petal, Petal];
  /** How far it leans over, in degrees. Its foot stays. */
  lean: number;
  /** Above 1 it is taller and slimmer. */
  stretch: number;
  /** Where it looks, from -1 to 1. */
  gaze: { x: number; y: number };
  /** From 0 (closed) to 1; more is wide open. */
  eyes: number;
  mouth: 'smile' | 'open' | 'none';
};

/** Its lean outwards in degrees, and its length. */
type Petal = { lean: number; length: number };

/** On a square of 100 by 100. */
const FOOT = { x: 50, y: 94 };
/** Centres the whole, with its petals at rest. */
const RAISED = 3;
const FACE_Y = 61;
const EYE_X = 15;
const BODY = 'M50 94C23 94 7 81 7 60C7 42 22 32 50 32C78 32 93 42 93 60C93 81 77 94 50 94Z';
const ROOTS = [
  { x: 26, y: 42, side: -1 },
  { x: 50, y: 40, side: 1 },
  { x: 74, y: 42, side: 1 },
];
const PETAL_STEPS = 14;
const PETAL_ROOT_RADIUS = 14;
const PETAL_TIP_RADIUS = 8.6;

let drawings = 0;

/** "tiny" leaves out what a few pixels can't show. */
export function mascotSvg(hex: string, pose: MascotPose, tiny = false): string {
  const id = `m${drawings++}`;
  const mix = (share: number, other: string) => `color-mix(in oklab, ${hex} ${share}%, ${other})`;
  const ink = mix(18, '#160f2e');
  const shade = '#2a1260';
  const slim = 1 / Math.sqrt(pose.stretch);
  const stance = `translate(${FOOT.x} ${FOOT.y - RAISED}) rotate(${pose.lean}) scale(${slim} ${pose.stretch}) translate(${-FOOT.x} ${-FOOT.y})`;
  const x = 50 + pose.gaze.x * 3;
  const y = FACE_Y + pose.gaze.y * 3;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="100%" height="100%" viewBox="0 0 100 100">
<defs>
<filter id="${id}soft" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="2.8"/><feColorMatrix values="1 0 0 0 0 0 1 0 0 0 0 0 1 0 0 0 0 0 16 -7.5"/></filter>
<filter id="${id}blur" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="4"/></filter>
<mask id="${id}shape"><g filter="url(#${id}soft)" fill="white"><path d="${BODY}"/>${petals(pose)}</g></mask>
<linearGradient id="${id}body" x1="0" y1="0" x2="0" y2="1"><stop offset=".05" stop-color="${mix(82, 'white')}"/><stop offset=".42" stop-color="${hex}"/><stop offset="1" stop-color="${mix(84, shade)}"/></linearGradient>
<radialGradient id="${id}glow"><stop offset="0" stop-color="${mix(20, 'white')}"/><stop offset=".5" stop-color="${mix(30, 'white')}" stop-opacity=".9"/><stop offset="1" stop-color="${mix(55, 'white')}" stop-opacity="0"/></radialGradient>
</defs>
<g transform="${stance}">
<g mask="url(#${id}shape)"><rect width="100" height="100" fill="url(#${id}body)"/>
<ellipse cx="${50 + pose.gaze.x}" cy="${FACE_Y + 3}" rx="44" ry="30" fill="url(#${id}glow)"/></g>
${tiny ? tinyEyes(ink) : `${eye(x - EYE_X, y, pose, ink)}${eye(x + EYE_X, y, pose, ink)}${mouth(x, y + 8.5, pose, ink)}${cheeks(x, y + 9.5)}`}
</g></svg>`;
}

/** Each a row of circles that the filter melts into one shape with the body. */
function petals({ petals }: MascotPose): string {
  return ROOTS.flatMap(({ x, y, side }, index) => {
    const { lean, length } = petals[index] ?? petals[0];
    const circles: string[] = [];
    let at = { x, y };
    for (let step = 0; step <= PETAL_STEPS; step++) {
      const way = step / PETAL_STEPS;
      const radius = PETAL_ROOT_RADIUS + (PETAL_TIP_RADIUS - PETAL_ROOT_RADIUS) * way;
      circles.push(`<circle cx="${at.x.toFixed(2)}" cy="${at.y.toFixed(2)}" r="${radius.toFixed(2)}"/>`);
      // The tip bends further than the root.
      const angle = (side * lean * (0.5 + way) * Math.PI) / 180;
      const reach = length / PETAL_STEPS;
      at = { x: at.x + Math.sin(angle) * reach, y: at.y - Math.cos(angle) * reach };
    }
    return circles;
  }).join('');
}

function eye(x: number, y: number, { eyes, gaze }: MascotPose, ink: string): string {
  if (eyes < 0.25) {
    return `<path d="M${x - 5} ${y + 1}q5 3.4 10 0" fill="none" stroke="${ink}" stroke-width="2.6" stroke-linecap="round"/>`;
  }
  const open = `<ellipse cx="${x}" cy="${y}" rx="5.5" ry="${7.4 * eyes}" fill="${ink}"/>`;
  if (eyes < 0.7) return open;
  return `${open}<circle cx="${x + 1.7 + gaze.x}" cy="${y + (-2.9 + gaze.y) * eyes}" r="2.1" fill="white"/>`;
}

function tinyEyes(ink: string): string {
  return [-1, 1]
    .map((side) => `<ellipse cx="${50 + side * 16}" cy="${FACE_Y + 2}" rx="7" ry="9.5" fill="${ink}"/>`)
    .join('');
}

function mouth(x: number, y: number, { mouth }: MascotPose, ink: string): string {
  if (mouth === 'none') return '';
  if (mouth === 'open') return `<ellipse cx="${x}" cy="${y + 1.6}" rx="2.7" ry="3.2" fill="${ink}"/>`;
  return `<path d="M${x - 4.4} ${y}q4.4 4.4 8.8 0" fill="none" stroke="${ink}" stroke-width="2.6" stroke-linecap="round"/>`;
}

function cheeks(x: number, y: number): string {
  return [-1, 1]
    .map(
      (side) => `<ellipse cx="${x + side * 25}" cy="${y}" rx="4.6" ry="2.8" fill="#ff5f86" opacity=".42"/>`,
    )
    .join('');
}
