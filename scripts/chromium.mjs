/** Finds the Chromium for the browser tests, or installs Debian's. */
import { findProgram, installDebianPackages } from './debianPackages.mjs';

/** A window of this build needs half as many resources as one of the full browser. The package has the same name. */
const HEADLESS_SHELL = 'chromium-headless-shell';
const FULL_BROWSERS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];
const SETTING = 'NORVO_CHROMIUM';

export function ensureChromium() {
  const found = process.env[SETTING] || findProgram([HEADLESS_SHELL]);
  if (found) return found;
  const obstacle = installDebianPackages([HEADLESS_SHELL]);
  const browser = findProgram([HEADLESS_SHELL, ...FULL_BROWSERS]);
  if (browser) return browser;
  throw new Error(
    `The browser tests need Chromium or Chrome, and none could be installed: ${obstacle}. ` +
      `Put one on PATH, or name its path in ${SETTING}.`,
  );
}
