/** Measures the scripts that a page loads before it shows a screen. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import type { Page } from 'playwright-core';
import { WEB_FOLDER } from './app';

export const SIGNED_OUT_MAX_GZIP_KB = 505;
export const HOME_MAX_GZIP_KB = 925;
/** The first message in the conversation that the home shows. */
export const FIRST_ROW = '[data-testid=chat-list] [data-anchor-key]';

export type FirstLoad = { files: string[]; gzipKb: number; sentKb: number };

/** Reloads the page. Scripts that arrive after the element has appeared don't count. */
export async function scriptsBefore(page: Page, selector: string): Promise<FirstLoad> {
  // Recorded within the page, because the engine and the dialogs are loaded right after the first screen.
  await page.addInitScript(`
    new MutationObserver((_, observer) => {
      if (!document.querySelector(${JSON.stringify(selector)})) return;
      observer.disconnect();
      globalThis.scriptsBeforeScreen = performance
        .getEntriesByType('resource')
        .filter(({ initiatorType }) => initiatorType === 'script')
        .map(({ name, encodedBodySize }) => ({ path: new URL(name).pathname, sentBytes: encodedBodySize }));
    }).observe(document, { childList: true, subtree: true });
  `);
  await page.reload();
  const noted = await page.waitForFunction<{ path: string; sentBytes: number }[]>(
    'globalThis.scriptsBeforeScreen',
  );
  const scripts = await noted.jsonValue();
  const kb = (sizes: number[]) => Math.round(sizes.reduce((sum, size) => sum + size, 0) / 1000);
  return {
    files: scripts.map(({ path }) => path),
    gzipKb: kb(scripts.map(({ path }) => gzipSync(readFileSync(join(WEB_FOLDER, path))).length)),
    sentKb: kb(scripts.map(({ sentBytes }) => sentBytes)),
  };
}
