import { afterEach, beforeEach, expect, test } from 'vitest';
import { PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app.close());

test('code is coloured, scrolls sideways within its message, and formulas are set in type', async () => {
  const page = await openHome(app, PHONE);
  await send(page, 'code, fast');
  const line = chatList(page).getByText('SELECT plant, SUM(litres)');
  await expect.poll(() => line.locator('span', { hasText: /^SELECT$/ }).count()).toBe(1);
  await line.hover();
  await page.mouse.wheel(300, 0);
  await expect.poll(async () => (await line.boundingBox())?.x).toBeLessThan(0);
  expect(await page.evaluate('document.documentElement.scrollWidth')).toBe(PHONE.viewport?.width);

  await send(page, 'a formula, fast');
  const formulas = chatList(page).getByTestId('markdown-math-block');
  await expect.poll(() => formulas.locator('path').count()).toBeGreaterThan(50);
  expect(await chatList(page).getByTestId('markdown-math-error').innerText()).toContain('\\frac{1}{');
});

test('a diagram stands in full height in a page of its own', async () => {
  const page = await openHome(app);
  await send(page, 'a diagram, fast');
  const diagram = chatList(page).getByTestId('markdown-diagram').first();
  const drawing = diagram.frameLocator('iframe').locator('svg').first();
  await drawing.getByText('Water the beds').waitFor();
  const heightOf = async (element: typeof diagram) => (await element.boundingBox())?.height ?? 0;
  await expect.poll(async () => (await heightOf(diagram)) - (await heightOf(drawing))).toBe(32);
});

test('an edit shows which words changed, and a written file is there in full', async () => {
  const page = await openHome(app);
  await send(page, 'rewrite the watering');
  await chatList(page).getByTestId('tool-step-trail').click();
  const cards = chatList(page).getByTestId('tool-view');
  for (const [place, words] of ['export function report', 'rainMm'].entries()) {
    await cards.nth(place).getByRole('button', { expanded: false }).first().click();
    await cards.nth(place).getByText(words).first().waitFor();
  }
  expect(await cards.nth(1).getByText('rainMm', { exact: true }).count()).toBe(1);
});
