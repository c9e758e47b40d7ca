/** Draws the icons of the phone builds from the app's mark into src/assets/. Run `node scripts/appIcons.mjs`. */
import { chromium } from 'playwright-core';
import { ensureChromium } from './chromium.mjs';

/** The letter of the splash screen and the page icon, centred in a square of 256. */
const MARK = 'M84 180V76l88 104V76';
/** Must equal `ICON_BACKGROUND` in appConfig.ts. */
const BACKGROUND = '#1C1C1E';

const ICONS = [
  // Opaque and square, since iOS itself rounds the corners.
  { name: 'app-icon', pixels: 1024, scale: 1, background: BACKGROUND },
  // Android's launchers only show the middle two thirds of this layer.
  { name: 'app-icon-foreground', pixels: 1024, scale: 0.64 },
  // The status bar only uses the shape.
  { name: 'notification-icon', pixels: 96, scale: 1.5 },
];

const browser = await chromium.launch({ executablePath: ensureChromium() });
for (const { name, pixels, scale, background } of ICONS) {
  const page = await browser.newPage({ viewport: { width: pixels, height: pixels } });
  await page.setContent(`<body style="margin: 0; background: ${background ?? 'none'}">
    <svg viewBox="0 0 256 256" style="display: block">
      <path d="${MARK}" transform="scale(${scale})" transform-origin="center"
        fill="none" stroke="white" stroke-width="28" stroke-linecap="round" stroke-linejoin="round" />
    </svg>`);
  await page.screenshot({ path: `src/assets/${name}.png`, omitBackground: !background });
}
await browser.close();
