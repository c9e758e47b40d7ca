import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PHONE, signIn, startTestApp, type TestApp } from './support/app';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const focused = (page: Page) => page.evaluate(() => document.activeElement?.textContent);

test('the focus moves into a dialog, stays there, and returns once the keyboard has answered it', async () => {
  const page = await app.open(undefined, '/dev/modal-demo');
  const result = page.getByTestId('modal-demo-result');
  const opener = page.getByRole('button', { name: 'Destructive Confirmation' });

  await opener.focus();
  await page.keyboard.press('Enter');
  const question = page.getByRole('dialog', { name: 'Delete Item' });
  await question.waitFor();
  // Enter must not delete anything before the user has moved the focus.
  expect(await focused(page)).toBe('Keep');
  const stops = [];
  for (const key of ['Tab', 'Tab', 'Shift+Tab']) {
    await page.keyboard.press(key);
    stops.push(await focused(page));
  }
  expect(stops).toEqual(['Delete', 'Keep', 'Delete']);
  await page.keyboard.press('Enter');
  await result.getByText('Deleted').waitFor();
  expect(await opener.evaluate((element) => element === document.activeElement)).toBe(true);

  await page.keyboard.press('Enter');
  await question.waitFor();
  await page.keyboard.press('Escape');
  await result.getByText('Kept').waitFor();

  // In a low window, the keyboard also scrolls the question.
  await page.setViewportSize({ width: 360, height: 190 });
  await opener.press('Enter');
  await question.getByRole('button', { name: 'Keep' }).click({ trial: true });
  for (const key of ['Tab', 'Tab', 'ArrowDown']) await page.keyboard.press(key);
  await expect.poll(() => page.evaluate(() => document.activeElement?.scrollTop)).toBeGreaterThan(0);
  await page.keyboard.press('Tab');
  expect(await focused(page)).toBe('Keep');
});

test('a finger scrolls the content of a sheet, and drags the sheet away from its top', async () => {
  const page = await app.open({ ...PHONE, viewport: { width: 390, height: 560 } });
  await signIn(page, app.platform.account);
  await page.getByTestId('open-drawer').waitFor();
  await page.goto(`${app.platform.url}/machine/${app.platform.machine.id}`);
  await page.getByTestId('machine-settings-agents').tap();
  const sheet = page.getByTestId('app-modal-sheet');
  const devtools = await page.context().newCDPSession(page);
  const drag = async (from: number, to: number) => {
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...at: number[]) =>
      devtools.send('Input.dispatchTouchEvent', { type, touchPoints: at.map((y) => ({ x: 200, y })) });
    await touch('touchStart', from);
    for (let step = 1; step <= 10; step++) await touch('touchMove', from + ((to - from) * step) / 10);
    await touch('touchEnd');
  };

  await page.getByTestId('agent-new').tap();
  const field = sheet.getByTestId('agent-form-name');
  const restsAt = async () => (await field.boundingBox())?.y ?? 0;
  const start = await restsAt();
  await drag(350, 150);
  await expect.poll(restsAt).toBeLessThan(start - 50);
  await drag(200, 400);
  await expect.poll(restsAt).toBe(start);
  await drag(200, 450);
  await sheet.waitFor({ state: 'detached' });
});

test('a dialog opens in a browser that lacks `checkVisibility`', async () => {
  const page = await app.open(PHONE);
  await signIn(page, app.platform.account);
  await page.getByTestId('open-drawer').tap();
  await page.getByTestId('account-bar').getByText('Sam Rivers').tap();
  await page.evaluate('delete Element.prototype.checkVisibility');
  await page.getByText('Logout', { exact: true }).tap();
  await page.getByRole('dialog').waitFor();
});
