import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { chatList, openHome } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const TABLET = {
  viewport: { width: 1280, height: 690 },
  hasTouch: true,
  isMobile: true,
  userAgent:
    'Mozilla/5.0 (Linux; Android 16; K) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140 Safari/537.36',
};

/** Plays a soft keyboard that lies over the page. */
const coverPage = (page: Page, height: number) =>
  page.evaluate((covered) => {
    const whole = document.documentElement.clientHeight;
    Object.defineProperty(visualViewport, 'height', { value: whole - covered, configurable: true });
    visualViewport?.dispatchEvent(new Event('resize'));
  }, height);

const lowerPage = (page: Page, height: number) => page.setViewportSize({ width: 1280, height: 690 - height });

test.each([
  ['covers the page', coverPage],
  ['makes the page lower', lowerPage],
])("a tablet's keyboard that %s changes no layout", async (_way, showKeyboard) => {
  const page = await openHome(app, TABLET);
  const field = shown(page, 'chat-composer');
  const rail = await shown(page, 'icon-rail').elementHandle();
  await field.tap();
  await showKeyboard(page, 330);
  await page.keyboard.type('Water the beans');
  expect(await field.inputValue()).toBe('Water the beans');

  // The keyboard leaves after the field has lost the focus.
  await field.blur();
  for (const height of [200, 0]) await showKeyboard(page, height);
  expect(await rail?.evaluate((element) => element.isConnected)).toBe(true);
  await page.setViewportSize({ width: 600, height: 690 });
  await shown(page, 'tab-home').waitFor();
});

test('a window that becomes low gets the other layout, under an open dialog that keeps what is typed', async () => {
  const page = await openHome(app, DESKTOP);
  await page.goto(`${app.platform.url}/agent`);
  await shown(page, 'agent-new').click();
  await shown(page, 'agent-form-name').click();
  await page.keyboard.type('Gar');
  await page.setViewportSize({ width: 1280, height: 620 });
  await shown(page, 'icon-rail').waitFor({ state: 'detached' });
  await page.keyboard.type('dener');
  expect(await shown(page, 'agent-form-name').inputValue()).toBe('Gardener');
});

test("a phone's tab stays on screen when the window becomes wide", async () => {
  const page = await openHome(app, { viewport: { width: 924, height: 1040 } });
  for (const [tab, screen] of [
    ['inbox', 'inbox'],
    ['scheduled', 'scheduled-tasks'],
    ['ideas', 'ideas'],
  ]) {
    await shown(page, `tab-${tab}`).click();
    await shown(page, `screen-${screen}`).waitFor();
    const entries = await page.evaluate(() => history.length);
    await page.setViewportSize({ width: 1340, height: 924 });
    await shown(page, 'icon-rail').waitFor();
    await shown(page, `screen-${screen}`).waitFor();
    expect(await page.evaluate(() => history.length)).toBe(entries);
    await page.setViewportSize({ width: 924, height: 1040 });
    await page.goBack();
  }
});

test('a window that is very low leaves its room to the conversation, and the drawer lists the tabs', async () => {
  const page = await openHome(app, { viewport: { width: 320, height: 256 } });
  expect((await chatList(page).boundingBox())?.height).toBeGreaterThan(150);
  await shown(page, 'open-drawer').click();
  await shown(page, 'drawer-tab-ideas').click();
  await shown(page, 'tab-home').click();
  await shown(page, 'chat-composer').waitFor();
});

test('on a small phone, long labels push no tab out of the window', async () => {
  const page = await openHome(app, { viewport: { width: 320, height: 640 }, locale: 'ru-RU' });
  const { x, width } = (await shown(page, 'tab-ideas').boundingBox()) ?? { x: 0, width: 0 };
  expect(x).toBeGreaterThan(0);
  expect(x + width).toBeLessThanOrEqual(320);
});
