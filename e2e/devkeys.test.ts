/** The developer pages that test the device's services, and those that show themes, typography and controls. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { answerDialog } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const text = (page: Page, testId: string) => page.getByTestId(testId).innerText();
const goTo = (page: Page, path: string) => page.goto(app.platform.url + path);

test('the in-app suites pass, all at once and one by one', async () => {
  const page = await app.open(undefined, '/dev/tests');
  const groups = () => page.getByRole('heading', { name: / Results$/ }).allInnerTexts();
  await page.getByTestId('tests-run-all').click();
  const summary = () => text(page, 'tests-summary');
  await expect.poll(summary).toMatch(/^8\s+Total Tests\s+8\s+Passed\s+0\s+Failed$/);
  expect(await groups()).toEqual(['KEY DERIVATION TESTS RESULTS', 'AES TESTS RESULTS']);

  await page.getByTestId('tests-suite-key-derivation-tests').click();
  await expect.poll(groups).toEqual(['AES TESTS RESULTS', 'KEY DERIVATION TESTS RESULTS']);
  expect(await summary()).toMatch(/^8\s/);
});

test('the style runtime follows the window, and a theme chosen there lasts until the next start', async () => {
  const window = { viewport: { width: 499, height: 900 }, colorScheme: 'dark' } as const;
  const page = await app.open(window, '/dev/style-runtime-demo');
  const details = () => text(page, 'style-runtime-details');
  const boxesStandInARow = async () => {
    const [one, two] = await Promise.all(
      ['Box 1', 'Box 2'].map((name) => page.getByText(name, { exact: true }).boundingBox()),
    );
    return one?.y === two?.y;
  };
  await expect.poll(details).toContain('Screen: 499 × 900');
  expect(await boxesStandInARow()).toBe(false);
  await page.setViewportSize({ width: 500, height: 900 });
  await expect.poll(boxesStandInARow).toBe(true);
  await expect
    .poll(() => text(page, 'style-runtime-breakpoint'))
    .toMatch(/Breakpoint: md\s+Screen width: 500px/);
  await page.getByText('Current: md (499px)').waitFor();

  // The app follows the system's theme. The theme chosen below equals the one with which the app started.
  await page.emulateMedia({ colorScheme: 'light' });
  await expect.poll(details).toContain('Theme: light');
  await page.getByTestId('style-runtime-dark').click();
  await expect.poll(details).toMatch(/Theme: dark[\s\S]*Color Scheme: light/);
  await page.reload();
  await expect.poll(details).toContain('Theme: light');
});

test('the demos of inputs, dialogs and QR codes answer', async () => {
  const page = await app.open(undefined, '/dev/input-styles');
  await page.getByTestId('input-styles-discord').click();
  const active = page.getByTestId('input-styles-active');
  await active.getByText('Active Style: Discord Style').waitFor();
  // The two material icons have a view box of another size.
  await expect.poll(() => active.locator('svg[viewBox="0 0 24 24"] path').count()).toBe(2);

  await goTo(page, '/dev/multi-text-input');
  const field = page.getByTestId('multi-text-input-keys');
  const footerReads = (footer: string) => page.getByText(footer, { exact: true }).waitFor();
  await field.fill('  ');
  await field.press('Enter');
  await footerReads('Last key pressed: Enter | Characters: 3');
  await field.pressSequentially('ab');
  await field.press('Shift+Enter');
  await footerReads('Last key pressed: Enter + Shift | Characters: 6');
  await field.press('Enter');
  await footerReads('Last key pressed: Enter | Characters: 0');

  await goTo(page, '/dev/modal-demo');
  const result = () => text(page, 'modal-demo-result');
  await page.getByText('Alert with Multiple Buttons').click();
  expect(await result()).toBe('No action taken yet');
  await answerDialog(page, 'Option 2');
  await expect.poll(result).toBe('Pressed Option 2');
  await page.getByText('Destructive Confirmation').click();
  await answerDialog(page, 'Keep');
  await expect.poll(result).toBe('Delete result: Kept');

  await goTo(page, '/dev/qr-test');
  const code = page.getByTestId('qr-test-custom');
  const codePath = () => code.locator('path').first().getAttribute('d');
  const before = await codePath();
  await page.getByTestId('qr-test-input').fill('Something else');
  await expect.poll(codePath).not.toBe(before);
  await page.getByTestId('qr-test-input').fill('');
  await code.getByText('An empty text has no code.').waitFor();
  await page.getByTestId('qr-test-input').fill('x'.repeat(3000));
  await code.getByText('No code holds so long a text.').waitFor();
});
