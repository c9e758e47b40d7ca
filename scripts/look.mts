/**
 * Takes screenshots of what the agent shows:  npx tsx scripts/look.mts FOLDER MESSAGE…
 * Signs in to a fresh local platform, sends each message, and photographs the conversation once it is at rest, at phone
 * and desktop size, light and dark. A step that begins with "/" is an address to open, one with "#" a test id to press.
 * LOOK_LOCALE=de-DE shows the app in that language.
 */
import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { DESKTOP, signIn, startTestApp } from '../e2e/support/app';
import { chatList, send } from '../e2e/support/chatList';
import { ensureChromium } from './chromium.mjs';
import { buildWeb } from './webBuild.mjs';

const REST_MS = 1200;
const REST_MAX_MS = 30_000;
const SIZES = { phone: { width: 390, height: 844 }, desktop: { width: 1280, height: 800 } };

const [folder = 'dist/look', ...steps] = process.argv.slice(2);
process.env.NORVO_CHROMIUM = ensureChromium();
await buildWeb();
await mkdir(folder, { recursive: true });

const app = await startTestApp();
const page = await app.open({ ...DESKTOP, locale: process.env.LOOK_LOCALE });
page.on('pageerror', (error) => console.error(`Error in the page: ${error.message}`));
await signIn(page, app.platform.account);
await chatList(page).waitFor();

for (const [index, step] of steps.entries()) {
  if (step.startsWith('/')) await page.goto(app.platform.url + step);
  else if (step.startsWith('#')) await page.getByTestId(step.slice(1)).last().click();
  else await send(page, step);
  await atRest();
  for (const colorScheme of ['light', 'dark'] as const) {
    for (const [size, viewport] of Object.entries(SIZES)) {
      await page.emulateMedia({ colorScheme });
      await page.setViewportSize(viewport);
      await page.waitForTimeout(400);
      const file = join(folder, `${index + 1}-${size}-${colorScheme}.png`);
      await page.screenshot({ path: file });
      console.log(file);
    }
  }
}
await app.close();
process.exit(0);

async function atRest(): Promise<void> {
  const deadline = Date.now() + REST_MAX_MS;
  let seen = '';
  for (let since = Date.now(); Date.now() - since < REST_MS && Date.now() < deadline; ) {
    await page.waitForTimeout(100);
    const text = await page.innerText('body');
    if (text !== seen) since = Date.now();
    seen = text;
  }
}
