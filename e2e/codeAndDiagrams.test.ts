import { afterEach, beforeEach, expect, test } from 'vitest';
import { PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app.close());

test('code is coloured, scrolls sideways within its message, and formulas are typeset', async () => {
  const page = await openHome(app, PHONE);
  await send(page, 'code');
  const line = chatList(page).getByText('SELECT plant, SUM(litres)');
  await expect.poll(() => line.locator('span', { hasText: /^SELECT$/ }).count()).toBe(1);
  const scroll = async () => {
    await line.hover();
    await page.mouse.wheel(300, 0);
    return (await line.boundingBox())?.x;
  };
  await expect.poll(scroll).toBeLessThan(0);
  // The stored message then replaces the streamed text.
  await page.getByTestId('chat-abort').filter({ visible: true }).waitFor({ state: 'detached' });
  await expect.poll(async () => (await line.boundingBox())?.x).toBeLessThan(0);
  expect(await page.evaluate('document.documentElement.scrollWidth')).toBe(PHONE.viewport?.width);

  await send(page, 'a formula, fast');
  const formulas = chatList(page).getByTestId('markdown-math-block');
  await expect.poll(() => formulas.locator('path').count()).toBeGreaterThan(50);
  expect(await chatList(page).getByTestId('markdown-math-error').innerText()).toContain('\\frac{1}{');
  const ofWeek = chatList(page).getByTestId('markdown-math-inline').last();
  const bubble = await chatList(page).getByTestId('agent-bubble').last().boundingBox();
  const box = await ofWeek.boundingBox();
  expect((box?.x ?? 0) + (box?.width ?? 0)).toBeLessThan((bubble?.x ?? 0) + (bubble?.width ?? 0));
  expect(await ofWeek.evaluate((line) => line.scrollWidth - line.clientWidth)).toBeGreaterThan(0);
});

test('a table of 2000 columns renders only the visible ones, up to the last', async () => {
  const page = await openHome(app);
  await send(page, 'heavy table');
  const cells = chatList(page).getByTestId('markdown-table-cell');
  const first = cells.filter({ hasText: /^bed 1$/ });
  await first.waitFor();
  await first.hover();
  await page.mouse.wheel(1_000_000, 0);
  await cells.filter({ hasText: /^2000 l$/ }).waitFor();
  expect(await cells.count()).toBeLessThan(100);
});

test('a diagram has its full height on a page of its own', async () => {
  const page = await openHome(app);
  await send(page, 'a diagram, fast');
  const diagram = chatList(page).getByTestId('markdown-diagram').first();
  const drawing = diagram.frameLocator('iframe').locator('svg').first();
  await drawing.getByText('Water the beds').waitFor();
  const heightOf = async (element: typeof diagram) => (await element.boundingBox())?.height ?? 0;
  await expect.poll(async () => (await heightOf(diagram)) - (await heightOf(drawing))).toBe(32);
});

test('an edit shows which words changed, and a written file is shown in full', async () => {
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
