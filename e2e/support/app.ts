/** The built app, served by a local platform of its own, in a real browser. */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { type LocalPlatform, type PlatformOptions, startLocalPlatform } from '../../local-platform';

export const PHONE: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
};
export const DESKTOP: BrowserContextOptions = { viewport: { width: 1280, height: 800 } };

export type TestApp = {
  platform: LocalPlatform;
  /** A fresh window that shares nothing with the others. */
  open(window?: BrowserContextOptions, path?: string): Promise<Page>;
  close(): Promise<void>;
};

export async function startTestApp(options: PlatformOptions = {}): Promise<TestApp> {
  const folder = await mkdtemp(join(tmpdir(), 'norvo-e2e-'));
  const platform = await startLocalPlatform({ folder, webFolder: 'dist/web', ...options });
  const browser: Browser = await chromium.launch({ executablePath: process.env.NORVO_CHROMIUM });
  return {
    platform,
    open: async (window = DESKTOP, path = '/') => {
      // A dialog that fades out would still be found.
      const page = await (await browser.newContext({ reducedMotion: 'reduce', ...window })).newPage();
      await page.goto(platform.url + path);
      return page;
    },
    close: async () => {
      await browser.close();
      await platform.close();
      await rm(folder, { recursive: true, force: true });
    },
  };
}

export async function signIn(page: Page, { email, password }: { email: string; password: string }) {
  await page.getByTestId('login-email-input').fill(email);
  await page.getByTestId('login-password-input').fill(password);
  await page.getByTestId('login-password-button').click();
}
