/**
 * Draws the mascot in every colour into src/assets/wobba/, and writes the table of these images. Run `npx tsx
 * scripts/mascots.mts`. mascotDrawing.ts has the drawing, and mascotLoops.ts the animations.
 */
import { execFileSync, spawnSync } from 'node:child_process';
import { cpSync, mkdirSync, mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { WOBBA_COLOR_HEX, WOBBA_COLOR_KEYS } from '../src/sync/personas/wobbaColors';
import { ensureChromium } from './chromium.mjs';
import { findProgram, installDebianPackages } from './debianPackages.mjs';
import { type MascotPose, mascotSvg } from './mascotDrawing';
import { AT_REST, MASCOT_LOOPS } from './mascotLoops';

const FOLDER = 'src/assets/wobba';
const TABLE = 'src/components/wobba/mascotAssets.ts';
/**
 * The largest image is 78 points wide, and most are up to 55, so that they are sharp at two and at three pixels a
 * point.
 */
const PIXELS = 160;
/** For images of 18 points. */
const TINY_PIXELS = 54;
const LOOP_QUALITY = 70;
const STILL_QUALITY = 90;
/**
 * The first three names must equal the keys of MASCOT_LOOPS, since each loop is saved under its
 * key. A kind without a file would make the size count at the end throw.
 */
const KINDS = ['working', 'idle', 'waiting', 'still', 'tiny'] as const;

// Debian's webp package also contains cwebp, which compresses the still images below.
if (!findProgram(['img2webp'])) {
  const obstacle = installDebianPackages(['webp']);
  if (obstacle) throw new Error(`The mascots need img2webp, and it could not be installed: ${obstacle}`);
}
const browser = await chromium.launch({ executablePath: ensureChromium() });
const page = await browser.newPage({ viewport: { width: PIXELS, height: PIXELS } });
const frames = mkdtempSync(join(tmpdir(), 'mascot-frames-'));
/** Copies all images at once at the end, because a running web build would restart for each. */
const drawn = mkdtempSync(join(tmpdir(), 'mascots-'));

for (const color of WOBBA_COLOR_KEYS) {
  const folder = join(drawn, color);
  mkdirSync(folder, { recursive: true });
  for (const [name, loop] of Object.entries(MASCOT_LOOPS)) {
    const options: string[] = [];
    // Frame files are reused by every loop and colour, which works because img2webp finishes
    // before the next loop is drawn. After the 24 frames of working, the 19 of waiting overwrite
    // 0.png to 18.png; the rest stay behind, but options doesn't name them.
    for (const [index, { pose, ms }] of loop.entries()) {
      const frame = join(frames, `${index}.png`);
      await draw(frame, color, pose);
      // img2webp applies these options to the frame that follows them, so they must precede its
      // path. The first frame of idle gets -d 1900, and a frame of its breeze -d 60.
      options.push('-d', `${ms}`, '-lossy', '-q', `${LOOP_QUALITY}`, '-m', '6', frame);
    }
    // Loop count 0 repeats the animation endlessly.
    execFileSync('img2webp', ['-loop', '0', '-min_size', ...options, '-o', join(folder, `${name}.webp`)], {
      stdio: 'ignore',
    });
  }
  const still = join(frames, 'still.png');
  await draw(still, color, AT_REST);
  execFileSync('cwebp', [
    '-quiet',
    '-m',
    '6',
    '-q',
    `${STILL_QUALITY}`,
    still,
    '-o',
    join(folder, 'still.webp'),
  ]);
  await draw(join(folder, 'tiny.png'), color, AT_REST, true);
}
await browser.close();
// An error before this point leaves the app's images as they were. The copy merges into the
// folder, so images of a colour that no longer exists remain there.
cpSync(drawn, FOLDER, { recursive: true });
for (const folder of [frames, drawn]) rmSync(folder, { recursive: true });

writeFileSync(TABLE, table());
spawnSync('node_modules/.bin/biome', ['check', '--write', TABLE], { stdio: 'inherit' });
/**
 * Reads the copied files, so it must come after cpSync.
 */
const bytes = WOBBA_COLOR_KEYS.flatMap((color) =>
  KINDS.map((kind) => statSync(join(FOLDER, fileOf(color, kind))).size),
);
console.log(`${bytes.length} images, ${Math.round(bytes.reduce((sum, size) => sum + size, 0) / 1000)} kB`);

/**
 * All drawings share one page, so each call must be awaited before the next. The SVG fills its
 * parent, so the div sets the image's size, and the clip cuts a tiny image to 54 of the viewport's
 * 160 pixels. Omitting the background keeps the surroundings transparent.
 */
async function draw(path: string, color: keyof typeof WOBBA_COLOR_HEX, pose: MascotPose, tiny = false) {
  const pixels = tiny ? TINY_PIXELS : PIXELS;
  await page.setContent(
    `<body style="margin: 0"><div style="width: ${pixels}px; height: ${pixels}px">${mascotSvg(WOBBA_COLOR_HEX[color], pose, tiny)}</div>`,
  );
  await page.screenshot({
    path,
    omitBackground: true,
    clip: { x: 0, y: 0, width: pixels, height: pixels },
  });
}

/**
 * Must match the paths written in the colour loop, where only tiny is saved as PNG.
 */
function fileOf(color: string, kind: (typeof KINDS)[number]): string {
  return `${color}/${kind}.${kind === 'tiny' ? 'png' : 'webp'}`;
}

function table(): string {
  // Joins colour and kind into an import name, so that tiny adds "Tiny" to the colour's key. The
  // keys stand unquoted in the table and must be valid identifiers.
  const name = (color: string, kind: string) => `${color}${kind[0]?.toUpperCase()}${kind.slice(1)}`;
  const imports = WOBBA_COLOR_KEYS.flatMap((color) =>
    KINDS.map((kind) => `import ${name(color, kind)} from '@/assets/wobba/${fileOf(color, kind)}';`),
  );
  const rows = WOBBA_COLOR_KEYS.map(
    (color) => `${color}: { ${KINDS.map((kind) => `${kind}: ${name(color, kind)}`).join(', ')} },`,
  );
  return `/** Written by scripts/mascots.mts. */
    ${imports.join('\n')}
    import type { WobbaMascotKind } from '@/sync/personas/avatarState';
    import type { WobbaColorKey } from '@/sync/personas/wobbaColors';

    export const WOBBA_MASCOT_ASSETS: Record<WobbaColorKey, Record<WobbaMascotKind, number | string>> = {
      ${rows.join('\n')}
    };`;
}
