/** Writing in Chromium while an answer streams in above: the work for a key must fit into one frame. */
import { startTestApp } from '../e2e/support/app';
import { openHome, send } from '../e2e/support/chatList';
import { type Measurement, median } from './measure';

const KEYS = 200;
const KEY_PAUSE_MS = 60;
const FRAME_MS = 17;

declare global {
  /** For each key, how long it kept the page busy until its frame was drawn. */
  var keyCosts: number[];
}

export const measurements: Measurement[] = [
  {
    name: `composer: ${KEYS} keys while an answer streams`,
    wanted: `${FRAME_MS} ms for each`,
    run: async () => {
      const app = await startTestApp();
      try {
        const page = await openHome(app);
        await send(page, 'essay 40000');
        await page.getByTestId('live-tail').getByText('3.', { exact: true }).waitFor();
        await page.evaluate(noteKeyCosts);
        const field = page.getByTestId('chat-composer').filter({ visible: true });
        await field.pressSequentially('word '.repeat(KEYS / 5), { delay: KEY_PAUSE_MS });
        const costs = await page.evaluate(() => keyCosts);
        return [
          `median ${median(costs).toFixed(1)} ms, longest ${Math.round(Math.max(...costs))} ms`,
          `${costs.filter((cost) => cost > FRAME_MS).length} over a frame`,
        ];
      } finally {
        await app.close();
      }
    },
  },
];

/** Runs in the page. The wait for the frame itself is no part of the work. */
function noteKeyCosts(): void {
  globalThis.keyCosts = [];
  let pressedAt = 0;
  addEventListener('keydown', () => (pressedAt = performance.now()), true);
  addEventListener('input', () => {
    const handlingMs = performance.now() - pressedAt;
    requestAnimationFrame(() => {
      const frameStart = performance.now();
      setTimeout(() => keyCosts.push(handlingMs + performance.now() - frameStart));
    });
  });
}
