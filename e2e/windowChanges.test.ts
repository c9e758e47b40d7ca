import type { Locator, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { DESKTOP, PHONE_BROWSER, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { answerRequest, shown } from './support/page';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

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

const lowerPhonePage = (page: Page, height: number) =>
  page.setViewportSize({ width: 390, height: 844 - height });

/** Whether it is all above the composer, and below the header. */
const isReachable = (control: Locator) =>
  control.evaluate((element) => {
    const { left, top, width, height } = element.getBoundingClientRect();
    return [top + 1, top + height - 1].every((y) =>
      element.contains(document.elementFromPoint(left + width / 2, y)),
    );
  });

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

test.each([
  ['covers the page', coverPage],
  ['makes the page lower', lowerPhonePage],
])(
  "above a phone's keyboard that %s are the buttons of a request and of an edited message",
  async (_way, showKeyboard) => {
    const page = await openHome(app, PHONE_BROWSER);
    const tab = shown(page, 'tab-home');
    await shown(page, 'chat-composer').tap();
    await showKeyboard(page, 424);
    await tab.waitFor({ state: 'detached' });
    await send(page, 'run ls');
    const allow = shown(page, 'permission-allow');
    await allow.waitFor();
    await expect.poll(() => isReachable(allow)).toBe(true);

    await shown(page, 'chat-composer').blur();
    await showKeyboard(page, 0);
    await tab.waitFor();
    await answerRequest(allow);
    await shown(page, 'chat-send').waitFor();
    await shown(page, 'user-message-edit').last().tap();
    await showKeyboard(page, 424);
    const save = shown(page, 'message-editor').getByRole('button', { name: 'Send' });
    await expect.poll(() => isReachable(save)).toBe(true);
    for (let line = 0; line < 3; line++) await page.keyboard.press('Enter');
    await expect.poll(() => isReachable(save)).toBe(true);
    const composer = shown(page, 'chat-composer');
    expect(await composer.count()).toBe(0);
    await showKeyboard(page, 0);
    await composer.waitFor();
  },
);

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
