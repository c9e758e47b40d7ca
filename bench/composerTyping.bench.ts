/** Typing in Chromium while an answer streams in above. The work for each key must fit into one frame. */
import { startTestApp } from '../e2e/support/app';
import { openHome, send } from '../e2e/support/chatList';
import { keyCostsDuring } from './chatPage';
import { type Measurement, median } from './measure';

const KEYS = 200;
const KEY_PAUSE_MS = 60;
/**
 * One frame at 60 Hz lasts 16.7 ms, rounded up.
 */
const FRAME_MS = 17;

export const measurements: Measurement[] = [
  {
    name: `composer: ${KEYS} keys while an answer streams`,
    wanted: `each shows within one frame, ${FRAME_MS} ms`,
    run: async () => {
      const app = await startTestApp();
      try {
        const page = await openHome(app);
        await send(page, 'essay 40000');
        // Waits for the third paragraph, so that the work of starting the turn isn't charged to
        // the first keys.
        await page.getByTestId('live-tail').getByText('3.', { exact: true }).waitFor();
        // Typing needs a locator with a single match, so hidden composers are left out.
        const field = page.getByTestId('chat-composer').filter({ visible: true });
        // Five characters repeated 40 times make the 200 keys, which take about 12 seconds with
        // the pauses.
        const costs = await keyCostsDuring(page, () =>
          field.pressSequentially('word '.repeat(KEYS / 5), { delay: KEY_PAUSE_MS }),
        );
        // The total can be below 200, because a key without a later input event and frame yields
        // no cost.
        return [
          `${costs.filter((cost) => cost > FRAME_MS).length} of ${costs.length} take longer than a frame`,
          `median ${median(costs).toFixed(1)} ms, longest ${Math.round(Math.max(...costs))} ms on the processor`,
        ];
      } finally {
        await app.close();
      }
    },
  },
];
