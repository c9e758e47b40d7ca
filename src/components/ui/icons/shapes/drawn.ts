/** Icons that the ionicons package lacks, drawn in its style. */
import type { IconShape } from '../iconShapes';

/**
 * Coordinates lie in a field of 512. In `dock-right`, a stroke of 32 draws the frame, and width 0
 * fills the part from x = 320. `Icon` uses the width as key, so it must differ within an icon.
 */
export const drawnIcons = {
  'brain-outline': [
    [
      32,
      'M256 120a60 60 0 0 0-116-20 64 64 0 0 0-56 100 72 72 0 0 0 0 112 64 64 0 0 0 56 100 60 60 0 0 0 116-20z' +
        'M256 120a60 60 0 0 1 116-20 64 64 0 0 1 56 100 72 72 0 0 1 0 112 64 64 0 0 1-56 100 60 60 0 0 1-116-20' +
        'M172 192a56 56 0 0 0 84-8M340 192a56 56 0 0 1-84-8M164 328a56 56 0 0 1 92 0M348 328a56 56 0 0 0-92 0',
    ],
  ],
  'dock-right': [
    [32, 'M96 80h320a48 48 0 0 1 48 48v256a48 48 0 0 1-48 48H96a48 48 0 0 1-48-48V128a48 48 0 0 1 48-48z'],
    [0, 'M320 80h96a48 48 0 0 1 48 48v256a48 48 0 0 1-48 48h-96z'],
  ],
} satisfies Record<string, IconShape>;
