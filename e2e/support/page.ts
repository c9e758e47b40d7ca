/** What tests see and press on any page. */
import type { Page } from 'playwright-core';

/** A screen stays in the page, hidden, under those that were opened from it. */
export const shown = (page: Page, testId: string | RegExp) =>
  page.getByTestId(testId).filter({ visible: true });

export const answerDialog = (page: Page, button: string) =>
  page.getByRole('dialog').getByRole('button', { name: button, exact: true }).click();
