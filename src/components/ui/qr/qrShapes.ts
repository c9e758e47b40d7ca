/** The outlines of a QR code: dark modules with rounded ends, and the three locator patterns. */
import type { QRMatrix } from './qrMatrix';

/** Width of the empty margin around the code, in modules. */
const QUIET_ZONE = 2;
const LOCATOR = 7;
/** The outer and inner edge of a locator's ring, and its centre, in modules. */
const LOCATOR_SQUARES = [
  { inset: 0, radius: 1.5 },
  { inset: 1, radius: 0.5 },
  { inset: 2, radius: 1 },
];
/** Neighbouring modules overlap by this much, so that no seam shows between them. */
const OVERLAP = 1;

export type QRShapes = {
  /** Length of a module's side. */
  cell: number;
  modules: string;
  /** Nested squares, to be filled by the even-odd rule. */
  locators: string;
};

/** The radii, clockwise from the top left. */
type Corners = readonly [number, number, number, number];

export function qrShapes(matrix: QRMatrix, size: number): QRShapes {
  const count = matrix.size;
  const far = count - LOCATOR;
  const cell = size / (count + 2 * QUIET_ZONE);
  const place = (index: number) => (index + QUIET_ZONE) * cell;
  const round = (isJoined: boolean) => (isJoined ? 0 : Math.min(cell / 3, size * 0.01));

  const modules: string[] = [];
  for (let y = 0; y < count; y++)
    for (let x = 0; x < count; x++) {
      const isLocator = (x < LOCATOR && (y < LOCATOR || y >= far)) || (x >= far && y < LOCATOR);
      const { current, top, bottom, left, right } = matrix.getNeighbors(x, y);
      if (isLocator || !current) continue;
      const corners: Corners = [
        round(top || left),
        round(top || right),
        round(bottom || right),
        round(bottom || left),
      ];
      modules.push(square(place(x) - OVERLAP / 2, place(y) - OVERLAP / 2, cell + OVERLAP, corners));
    }

  const locator = (x: number, y: number) =>
    LOCATOR_SQUARES.map(({ inset, radius }) => {
      const corner = radius * cell;
      const side = (LOCATOR - 2 * inset) * cell;
      return square(place(x + inset), place(y + inset), side, [corner, corner, corner, corner]);
    }).join('');
  return {
    cell,
    modules: modules.join(''),
    locators: locator(0, 0) + locator(far, 0) + locator(0, far),
  };
}

function square(x: number, y: number, side: number, corners: Corners): string {
  const [topLeft, topRight, bottomRight, bottomLeft] = corners;
  const step = (...lengths: number[]) => lengths.map(short).join(' ');
  const arc = (radius: number, right: number, down: number) =>
    radius ? `a${step(radius, radius)} 0 0 1 ${step(right * radius, down * radius)}` : '';
  return (
    `M${step(x, y + topLeft)}${arc(topLeft, 1, -1)}h${step(side - topLeft - topRight)}` +
    `${arc(topRight, 1, 1)}v${step(side - topRight - bottomRight)}` +
    `${arc(bottomRight, -1, 1)}h${step(bottomRight + bottomLeft - side)}${arc(bottomLeft, -1, -1)}z`
  );
}

function short(length: number): number {
  return Math.round(length * 100) / 100;
}
