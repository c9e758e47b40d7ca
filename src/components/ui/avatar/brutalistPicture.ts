/** The pictures of the brutalist style. Each number produces a few bold shapes on a plain background. */
export type BrutalistPicture = {
  ground: string;
  shapes: readonly { color: string; path: string }[];
  /** Quarter turns around the centre. */
  turns: number;
};

/** Shapes from back to front in a view box of 24 by 24, each with the index of its colour in the palette. */
type Motif = readonly (readonly [color: number, path: string])[];

type Family = { pictures: number; motifs: readonly Motif[]; palettes: readonly (readonly string[])[] };

const disc = (x: number, y: number, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0z`;

const ABSTRACT: Family = {
  pictures: 262,
  motifs: [
    // Sun and hills
    [
      [3, disc(15.5, 8.5, 4)],
      [1, 'M0 15C5 9 9 10 13 14S20 17 24 13V24H0z'],
      [2, 'M0 20C7 15 11 17 15 19S21 20 24 18V24H0z'],
    ],
    // Two discs and their overlap
    [
      [1, disc(8.5, 12, 7)],
      [2, disc(15.5, 12, 7)],
      [3, 'M12 5.94a7 7 0 0 1 0 12.12a7 7 0 0 1 0-12.12z'],
    ],
    // Rings from a corner
    [
      [1, disc(3, 21, 18)],
      [2, disc(3, 21, 12.5)],
      [3, disc(3, 21, 7)],
    ],
    // Leaves
    [
      [1, 'M12 3C20 7 20 17 12 21C4 17 4 7 12 3z'],
      [2, 'M12 3C20 7 20 17 12 21z'],
      [3, disc(12, 12, 2.6)],
    ],
    // Waves
    [
      [1, 'M0 8C4 5 8 5 12 8S20 11 24 8V24H0z'],
      [2, 'M0 13C4 10 8 10 12 13S20 16 24 13V24H0z'],
      [3, 'M0 18C4 15 8 15 12 18S20 21 24 18V24H0z'],
    ],
    // Moon
    [
      [1, disc(11, 12.5, 7.5)],
      [0, disc(14.5, 10, 6)],
      [3, disc(15.5, 9, 2.2)],
    ],
    // Pebbles
    [
      [1, 'M5 17C3 11 8 8 13 9S21 15 18 18S7 22 5 17z'],
      [2, disc(9.5, 7.5, 3.6)],
      [3, disc(16, 6.5, 1.8)],
    ],
  ],
  palettes: [
    ['#F3E9DC', '#E8664A', '#1F2D3D', '#F2B880'],
    ['#2D3275', '#B7A6F6', '#F38BA8', '#FBE9D7'],
    ['#24584A', '#9FD8B4', '#F6A96C', '#F7F1E1'],
    ['#BFE3F2', '#2A6FDB', '#FFD05B', '#FFFFFF'],
    ['#5E2153', '#EE6C8A', '#FFC2A1', '#F5B941'],
    ['#0F6E73', '#67D0C4', '#F4EBD9', '#F4793B'],
    ['#D9D2F5', '#6B4DE6', '#241C52', '#FF8E72'],
    ['#E7A93B', '#B8432F', '#FAEFD8', '#3B2420'],
    ['#4A5060', '#C9F26B', '#9AA2B1', '#F4F5F7'],
    ['#F9D5D3', '#D1495B', '#2E4057', '#EDAE49'],
  ],
};

const BAUHAUS: Family = {
  pictures: 40,
  motifs: [
    [
      [1, 'M0 12A12 12 0 0 1 12 0V12z'],
      [2, 'M12 0H24V12H12z'],
      [0, disc(18, 6, 3.5)],
      [3, 'M0 12H12V24z'],
      [1, 'M12 12H24A12 12 0 0 1 12 24z'],
    ],
    [
      [2, 'M3 12A9 9 0 0 1 21 12z'],
      [1, 'M3 12H12V21A9 9 0 0 1 3 12z'],
      [3, 'M12 12H21L12 21z'],
      [4, disc(12, 7.5, 2)],
    ],
    [
      [3, disc(9.5, 9.5, 6.5)],
      [1, 'M9.5 9.5H21V21H9.5z'],
      [2, 'M9.5 9.5H16A6.5 6.5 0 0 1 9.5 16z'],
      [4, 'M3 18.5H8V20.5H3z'],
    ],
    [
      [1, 'M12 2L22 19H2z'],
      [2, disc(12, 13.5, 5.2)],
      [3, 'M12 8.3A5.2 5.2 0 0 1 12 18.7z'],
    ],
    [
      [3, 'M0 0H8V24H0z'],
      [1, 'M8 4A8 8 0 0 1 8 20z'],
      [2, 'M16 4A8 8 0 0 1 16 20z'],
      [4, disc(4, 12, 2.4)],
    ],
  ],
  palettes: [
    ['#F1E9DA', '#D8382B', '#1D4E89', '#F2B705', '#1C1C1C'],
    ['#1D4E89', '#F2B705', '#D8382B', '#F1E9DA', '#12263A'],
  ],
};

const BRUTALISM: Family = {
  pictures: 118,
  motifs: [
    // Stairs
    [
      [1, 'M4 20V15H9V10H14V5H20V20z'],
      [2, 'M14 5H20V10H14z'],
    ],
    // Arches
    [
      [1, 'M5 5H19V19H5z'],
      [0, 'M7 19V11.5A2.1 2.1 0 0 1 11.2 11.5V19z'],
      [2, 'M12.8 19V11.5A2.1 2.1 0 0 1 17 11.5V19z'],
    ],
    // Slabs
    [
      [1, 'M3 5H17V9.5H3z'],
      [2, 'M7 9.5H21V14H7z'],
      [1, 'M3 14H14V18.5H3z'],
      [3, 'M14 14H18.5V18.5H14z'],
    ],
    // A tower and its shadow
    [
      [1, 'M7 3H14V21H7z'],
      [2, 'M14 8L20 12V21H14z'],
      [0, 'M9 6H12V8H9zM9 10H12V12H9zM9 14H12V16H9z'],
    ],
    // A block with a hole
    [
      [1, 'M5 5H19V19H5z'],
      [0, disc(12, 12, 5)],
      [2, 'M12 7A5 5 0 0 1 12 17z'],
    ],
  ],
  palettes: [
    ['#D9D5CC', '#161616', '#FF4B2B', '#FFFFFF'],
    ['#FFD91A', '#161616', '#F4F1E8', '#8D8D8D'],
    ['#FF5A36', '#161616', '#FFE9DC', '#FFFFFF'],
    ['#2B4BFF', '#F4F1E8', '#161616', '#FF8FC7'],
    ['#B8F34A', '#161616', '#FFFFFF', '#6B6B6B'],
    ['#FFB3D1', '#161616', '#E0218A', '#FFFFFF'],
  ],
};

const GREYS = ['#E4E4E4', '#575757', '#979797', '#242424', '#070707'];

const FAMILIES = [ABSTRACT, BAUHAUS, BRUTALISM];

export const BRUTALIST_PICTURES = FAMILIES.reduce((count, { pictures }) => count + pictures, 0);

/**
 * Consecutive numbers run through the motifs first, then the palettes, then the turns, so no two pictures are
 * alike.
 */
export function brutalistPicture(number: number, monochrome = false): BrutalistPicture {
  let index = number;
  const family =
    FAMILIES.find(({ pictures }) => {
      if (index < pictures) return true;
      index -= pictures;
      return false;
    }) ?? ABSTRACT;
  const { motifs, palettes } = family;
  const palette = monochrome ? GREYS : (palettes[Math.floor(index / motifs.length) % palettes.length] ?? []);
  const color = (place: number) => palette[place] ?? '';
  return {
    ground: color(0),
    shapes: (motifs[index % motifs.length] ?? []).map(([place, path]) => ({ color: color(place), path })),
    turns: Math.floor(index / (motifs.length * palettes.length)),
  };
}
