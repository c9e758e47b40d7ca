/** The built app, served by a local platform of its own, in a real browser. */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { type LocalPlatform, type PlatformOptions, startLocalPlatform } from '../../local-platform';
import { ensureChromium } from '../../scripts/chromium.mjs';
import { screenshotsTaken, watchWindow } from './windows';

export const WEB_FOLDER = process.env.E2E_WEB_FOLDER ?? 'dist/web';

export const PHONE: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
};
/** A phone whose browser identifies itself as one: there Enter inserts a line break, and fonts load in parts. */
export const PHONE_BROWSER: BrowserContextOptions = {
  ...PHONE,
  userAgent: 'Mozilla/5.0 (Linux; Android 15) Chrome/140.0.0.0 Mobile Safari/537.36',
};
export const DESKTOP: BrowserContextOptions = { viewport: { width: 1280, height: 800 } };

export type TestApp = {
  platform: LocalPlatform;
  /** Opens a new window that shares no data with the others. It is closed at the end of the test. */
  open(window?: BrowserContextOptions, path?: string, build?: { edition?: string }): Promise<Page>;
  close(): Promise<void>;
};

/** `browserArguments` are passed to Chromium, such as a file that replaces the microphone. */
export async function startTestApp(
  options: PlatformOptions = {},
  browserArguments: string[] = [],
): Promise<TestApp> {
  const folder = await mkdtemp(join(tmpdir(), 'norvo-e2e-'));
  const platform = await startLocalPlatform({ folder, webFolder: WEB_FOLDER, ...options });
  const browser: Browser = await chromium.launch({
    executablePath: ensureChromium(),
    args: browserArguments,
  });
  return {
    platform,
    open: async (window = DESKTOP, path = '/', { edition } = {}) => {
      // Without animations, since a dialog that fades out would still be found.
      const context = await browser.newContext({ reducedMotion: 'reduce', ...window });
      watchWindow(context);
      const page = await context.newPage();
      // If the page has an environment, the app reads its build settings from there first.
      if (edition) await page.addInitScript(`process = { env: { NORVO_BUILD_VARIANT: '${edition}' } }`);
      await page.goto(path === '/desktop' ? platform.desktopUrl : platform.url + path);
      return page;
    },
    close: async () => {
      await screenshotsTaken();
      await browser.close();
      await platform.close();
      await rm(folder, { recursive: true, force: true, maxRetries: 10 });
    },
  };
}

/**
 * Signs in with the form that the page offers: its own, or the one on the server's page, which the desktop app opens in
 * another tab.
 */
export async function signIn(page: Page, { email, password }: { email: string; password: string }) {
  // The home, hidden beneath a sign-in route, contains the same form.
  const emailField = page.getByTestId('login-email-input').filter({ visible: true });
  const toServer = page.getByTestId('login-primary-button').filter({ visible: true });
  await emailField.or(toServer).waitFor();
  if (await emailField.isVisible()) {
    await emailField.fill(email);
    await page.getByTestId('login-continue-button').click();
    await page.getByTestId('login-password-input').fill(password);
    return page.getByTestId('login-password-button').click();
  }

  const inHost = await page.evaluate(() => '__TAURI_INTERNALS__' in window);
  const [form] = await Promise.all([inHost ? page.context().waitForEvent('page') : page, toServer.click()]);
  await form.locator('#email').fill(email);
  await form.locator('#password').fill(password);
  await form.locator('button[value=sign-in]').click();
  if (!inHost) return page.waitForURL((url) => !url.pathname.startsWith('/oauth/'));
  await page.bringToFront();
  await toServer.waitFor({ state: 'detached' });
}
