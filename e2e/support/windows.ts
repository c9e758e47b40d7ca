/** Keeps track of the open browser windows and of the errors in their pages. */
import { join } from 'node:path';
import type { BrowserContext, Page } from 'playwright-core';

const SCREENSHOTS = 'dist/reports/screenshots';
const SCREENSHOT_TIMEOUT_MS = 10_000;
const SHOWN_TEXT = 2000;

const windows = new Set<BrowserContext>();
const reports: Promise<string>[] = [];

export function watchWindow(window: BrowserContext): void {
  windows.add(window);
  window.on('close', () => windows.delete(window));
  window.on('weberror', (thrown) => {
    const { stack, message } = thrown.error();
    reports.push(report(thrown.page(), stack || message));
  });
  // React only logs the errors that an error boundary has caught. The browser's own messages about failed requests have
  // no arguments.
  window.on('console', (line) => {
    if (line.type() === 'error' && line.args().length > 0) reports.push(report(line.page(), line.text()));
  });
}

/** Waits for pending screenshots. Call it before closing a browser. */
export async function screenshotsTaken(): Promise<void> {
  await Promise.all(reports);
}

export async function closeWindows(): Promise<void> {
  await screenshotsTaken();
  await Promise.all([...windows].map((window) => window.close()));
}

/** Describes the content of the pages when a test has failed. */
export async function describeWindows(): Promise<string> {
  const pages = [...windows].flatMap((window) => window.pages());
  const texts = pages.map(async (page, index) => {
    const path = join(SCREENSHOTS, `${Date.now()}-${process.pid}-failed-${index}.png`);
    await page.screenshot({ path, timeout: SCREENSHOT_TIMEOUT_MS }).catch(() => undefined);
    const text = await page.innerText('body', { timeout: SCREENSHOT_TIMEOUT_MS }).catch(String);
    return `${page.url()} (${path})\n${text.replace(/\s*\n\s*/g, ' | ').slice(0, SHOWN_TEXT)}`;
  });
  return (await Promise.all(texts)).join('\n\n');
}

/** Returns the errors since the last call. */
export function takePageErrors(): Promise<string[]> {
  return Promise.all(reports.splice(0));
}

async function report(page: Page | null, error: string): Promise<string> {
  const path = join(SCREENSHOTS, `${Date.now()}-${process.pid}-${reports.length}.png`);
  // The page may have closed meanwhile, but the error still counts.
  const screenshot = await page?.screenshot({ path, timeout: SCREENSHOT_TIMEOUT_MS }).catch(() => undefined);
  // Makes the test fail at once with the cause, whatever it is waiting for.
  await page?.close({ reason: `Error in the page: ${error}` });
  return `${error}\n${screenshot ? `Screenshot: ${path}` : 'No screenshot could be taken.'}`;
}
