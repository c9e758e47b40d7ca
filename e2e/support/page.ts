/** Helpers for finding and pressing things on any page. */
import type { Locator, Page } from 'playwright-core';

/** Finds the visible element. The screens below the current one stay in the page, but hidden. */
export const shown = (page: Page, testId: string | RegExp) =>
  page.getByTestId(testId).filter({ visible: true });

/** Presses a button of the open dialog. */
export const answerDialog = (page: Page, button: string) =>
  page.getByRole('dialog').getByRole('button', { name: button, exact: true }).click();

/**
 * Answers a request as a screen reader does. One that comes by itself takes a click only after half a second, since it may
 * have been meant for something else.
 */
export async function answerRequest(button: Locator): Promise<void> {
  await button.click({ trial: true });
  await button.dispatchEvent('click');
}

/** Turns to another tab, or back. Chromium counts every page of a test as visible. */
export const showDocument = (page: Page, state: DocumentVisibilityState) =>
  page.evaluate((value) => {
    Object.defineProperty(document, 'visibilityState', { value, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, state);

/**
 * Chromium sends the first clicks on a new frame to the page around it, so this repeats the click until the button has
 * received one.
 */
export async function clickInFrame(button: Locator): Promise<void> {
  const element = await button.elementHandle();
  await element?.evaluate((target: HTMLElement) => {
    target.addEventListener('click', () => target.setAttribute('data-clicked', ''));
  });
  const isClicked = () => element?.evaluate((target: HTMLElement) => target.hasAttribute('data-clicked'));
  do await button.click({ timeout: 1000 }).catch(() => {});
  while (
    // Fails when the click has closed the frame.
    !(await isClicked()?.catch(() => true))
  );
}
