/** How soon the first screen stands in a browser, and what is loaded for it. */
import { DESKTOP, signIn, startTestApp } from '../e2e/support/app';
import { type Measurement, medianMs } from './measure';

const ROUNDS = 7;

export const measurements: Measurement[] = [
  {
    name: 'first screen, signed out, nothing cached',
    run: async () => {
      const app = await startTestApp();
      let scriptBytes = 0;
      const time = await medianMs(ROUNDS, async () => {
        const page = await app.open();
        await page.getByTestId('browser-oauth-entry').waitFor();
        scriptBytes = await page.evaluate(() =>
          performance
            .getEntriesByType('resource')
            .filter((entry) => entry instanceof PerformanceResourceTiming && entry.initiatorType === 'script')
            .reduce((sum, entry) => sum + (entry as PerformanceResourceTiming).encodedBodySize, 0),
        );
        await page.close();
      });
      await app.close();
      return { time: `${Math.round(time)} ms`, scripts: `${Math.round(scriptBytes / 1000)} kB sent` };
    },
  },
  {
    name: 'home with its conversation, signed in, reloaded',
    run: async () => {
      const app = await startTestApp();
      const page = await app.open(DESKTOP);
      const firstRow = page.getByTestId('chat-list').locator('[data-anchor-key]').first();
      await signIn(page, app.platform.account);
      await firstRow.waitFor();
      const time = await medianMs(ROUNDS, async () => {
        await page.reload({ waitUntil: 'commit' });
        await firstRow.waitFor();
      });
      await app.close();
      return { time: `${Math.round(time)} ms` };
    },
  },
];
