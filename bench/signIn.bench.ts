/** The waves behind the sign-in forms, and the text of a server's defaults that is signed. */
import { makeWaves, wavePath } from '@/components/signIn/waves';
import { canonicalJson } from '@/config/clientConfigFormat';
import { startTestApp } from '../e2e/support/app';
import { growthLine, LINEAR_GROWTH, type Measurement, medianMs } from './measure';

/**
 * An odd number, so the median is the round in the middle, the 51st of the sorted times.
 */
const ROUNDS = 101;
const WIDTH = 1440;
const HEIGHT = 900;
const TYPED = 'somebody.with.a.long.name@example.org';

export const measurements: Measurement[] = [
  {
    name: `sign-in waves, the seven paths of a layer ${WIDTH} wide`,
    wanted: LINEAR_GROWTH,
    run: async () => {
      const waves = makeWaves(false);
      // The waves are made once and only their paths are computed in each round. The time in
      // seconds moves on from path to path, so no two rounds ask for quite the same shapes.
      const redraw = (width: number) =>
        medianMs(ROUNDS, () => waves.map((wave) => wavePath(wave, width, HEIGHT, performance.now() / 1000)));
      // The wide layer goes first, so the code has warmed up by the time the normal width is
      // measured. `growthLine` still takes the smaller input's time first.
      const wide = await redraw(4 * WIDTH);
      const time = await redraw(WIDTH);
      return [`${time.toFixed(2)} ms`, growthLine(time, wide)];
    },
  },
  {
    name: `sign-in waves at rest, while ${TYPED.length} characters are typed`,
    wanted: 'no redraw',
    run: async () => {
      const app = await startTestApp();
      const page = await app.open({ viewport: { width: WIDTH, height: HEIGHT } }, '/', { edition: 'vessu' });
      const layer = page.getByTestId('sign-in-background');
      // Waits until a path with line segments exists. If the observer started earlier, the first
      // drawing would count as a redraw.
      await layer.locator('path[d*=" L"]').first().waitFor();
      // The handle leaves the array in the page, where the observer goes on adding to it. A plain
      // `evaluate` would return a copy made before the typing, which would stay empty.
      const changes = await layer.evaluateHandle((element) => {
        const seen: MutationRecord[] = [];
        // Watches the attributes of all descendants, which include a path's `d`, and elements that
        // are added or removed.
        new MutationObserver((records) => seen.push(...records)).observe(element, {
          subtree: true,
          attributes: true,
          childList: true,
        });
        return seen;
      });
      // Sends the keys one by one, so the form handles 37 separate inputs rather than one.
      await page.getByTestId('login-email-input').pressSequentially(TYPED);
      // Counts changes, not frames: a redraw that sets seven paths would add seven.
      const redraws = await changes.evaluate((seen) => seen.length);
      await app.close();
      return [`${redraws} redraws`];
    },
  },
  {
    name: 'canonical JSON of 1000 models',
    wanted: LINEAR_GROWTH,
    run: async () => {
      const timeFor = (count: number) => {
        // The list is built before the timing, so the rounds measure only the conversion to text.
        // Only the names and ids differ from model to model.
        const models = Array.from({ length: count }, (_, index) => ({
          transport: 'proxy',
          provider: 'own',
          name: `Model ${index}`,
          id: `model-${index}`,
          contextWindowTokens: 200_000,
          supportsVision: true,
        }));
        return medianMs(ROUNDS, () => canonicalJson({ schemaVersion: 1, models }));
      };
      const many = await timeFor(4000);
      const time = await timeFor(1000);
      return [`${time.toFixed(2)} ms`, growthLine(time, many)];
    },
  },
];
