/** Takes the README's pictures, into `docs/`:  npx tsx scripts/pictures.mts */
import { mkdir } from 'node:fs/promises';
import type { BrowserContextOptions } from 'playwright-core';
import { PHONE, startTestApp } from '../e2e/support/app';
import { openHome, send } from '../e2e/support/chatList';
import { ensureChromium } from './chromium.mjs';
import { buildWeb } from './webBuild.mjs';

// The build and the `docs` folder must exist before the app starts and the first picture is saved.
process.env.NORVO_CHROMIUM = ensureChromium();
await buildWeb();
await mkdir('docs', { recursive: true });
const app = await startTestApp({ withLaptop: true });

/**
 * With a scale factor of 2, the picture of this viewport has 2560 × 1800 pixels.
 */
const desktop = { viewport: { width: 1280, height: 900 }, deviceScaleFactor: 2 };
await take('desktop', desktop, 'book a trip');
await take('phone', PHONE, 'charts');
await take('phone-dark', { ...PHONE, colorScheme: 'dark' }, 'decide with me');

await app.close();
// Ends the process even if something still keeps the event loop busy.
process.exit(0);

/**
 * Closing the page's context at the end keeps one picture's window size and colour scheme from the
 * next.
 */
async function take(name: string, window: BrowserContextOptions, message: string) {
  const page = await openHome(app, window);
  await send(page, message);
  // Waits until the answer has streamed in and its drawings are complete.
  await page.waitForTimeout(6000);
  await page.screenshot({ path: `docs/${name}.png` });
  await page.context().close();
}
