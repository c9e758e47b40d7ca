/** Keeps track of the open browser windows and of the errors that nothing in their pages caught. */
import { join } from 'node:path';
import type { BrowserContext, WebError } from 'playwright-core';

const SCREENSHOTS = 'dist/reports/screenshots';
const SCREENSHOT_TIMEOUT_MS = 10_000;

const windows = new Set<BrowserContext>();
const reports: Promise<string>[] = [];

export function watchWindow(window: BrowserContext): void {
  windows.add(window);
  window.on('close', () => windows.delete(window));
  window.on('weberror', (error) => reports.push(report(error)));
}

/** Waits for the screenshots under way. Call it before a browser closes. */
export async function screenshotsTaken(): Promise<void> {
  await Promise.all(reports);
}

export async function closeWindows(): Promise<void> {
  await screenshotsTaken();
  await Promise.all([...windows].map((window) => window.close()));
}

/** Returns the errors since the last call. A test that provokes one on purpose takes it, and so does not fail. */
export function takeUncaughtErrors(): Promise<string[]> {
  return Promise.all(reports.splice(0));
}

async function report(thrown: WebError): Promise<string> {
  const { stack, message } = thrown.error();
  const path = join(SCREENSHOTS, `${Date.now()}-${process.pid}-${reports.length}.png`);
  const screenshot = await thrown
    .page()
    ?.screenshot({ path, timeout: SCREENSHOT_TIMEOUT_MS })
    // The page may have closed meanwhile; the error still counts.
    .catch(() => undefined);
  return `${stack || message}\n${screenshot ? `Screenshot: ${path}` : 'No screenshot could be taken.'}`;
}
