/** The browser's Back and Forward lead through everything that the user has opened. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE_BROWSER, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { shown } from './support/page';
import { clickInSidebar } from './support/sidebar';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

const press = (testId: string) => (page: Page) => shown(page, testId).click();
const choose = (sessionId: string) => (page: Page) => clickInSidebar(page, sessionId);
const chooseInDrawer = (sessionId: string) => async (page: Page) => {
  await shown(page, 'open-drawer').click();
  await clickInSidebar(page, sessionId);
};
const chat = (sessionId: string) => `conversation-${sessionId}`;

test.each([
  [
    'conversations beside each other',
    DESKTOP,
    [
      [choose('long-conversation'), chat('long-conversation')],
      [choose('clover-main'), chat('clover-main')],
      [choose('clover-beans'), chat('clover-beans')],
      [choose('welcome'), chat('welcome')],
    ],
  ],
  [
    'the main pages, a connector and its conversation',
    DESKTOP,
    [
      [press('rail-inbox'), 'connector-instance:garden-chat'],
      [press('rail-chats'), chat('welcome')],
      [press('rail-inbox'), 'connector-instance:garden-chat'],
      [press('connector-instance:garden-chat'), 'inbox-source-session-garden-chat'],
      [press('inbox-source-session-garden-chat'), chat('clover-main')],
    ],
  ],
  [
    'the details of an idea',
    PHONE_BROWSER,
    [
      [press('tab-ideas'), 'idea-first-morning-report'],
      [press('idea-first-morning-report'), 'idea-detail'],
      [press('tab-inbox'), 'connector-instance:garden-chat'],
    ],
  ],
  [
    'tabs and conversations of a phone',
    PHONE_BROWSER,
    [
      [press('tab-inbox'), 'connector-instance:garden-chat'],
      [press('tab-ideas'), 'screen-ideas'],
      [press('tab-home'), chat('welcome')],
      [chooseInDrawer('long-conversation'), chat('long-conversation')],
      [chooseInDrawer('clover-main'), chat('clover-main')],
    ],
  ],
] as const)('Back and Forward lead through %s', async (_what, window, steps) => {
  const page = await openHome(app, window);
  const entries = () => page.evaluate(() => history.length);
  const places: string[] = [chat('welcome')];
  for (const [go, place] of steps) {
    const before = await entries();
    await go(page);
    await shown(page, place).waitFor();
    await expect.poll(entries).toBe(before + 1);
    places.push(place);
  }
  for (const place of places.slice(0, -1).reverse()) {
    await page.goBack();
    await shown(page, place).waitFor();
  }
  for (const place of places.slice(1)) {
    await page.goForward();
    await shown(page, place).waitFor();
  }
});

test('leaving the settings from a further page adds no entry', async () => {
  const page = await openHome(app, DESKTOP);
  await clickInSidebar(page, 'clover-main');
  await shown(page, chat('clover-main')).waitFor();
  await press('open-settings')(page);
  await press('settings-theme')(page);
  await shown(page, 'screen-settings-theme').waitFor();
  await press('settings-back-to-app')(page);
  await shown(page, chat('clover-main')).waitFor();
  await page.goBack();
  await shown(page, chat('welcome')).waitFor();
});

test('a layout that changes with the window leaves no trace', async () => {
  const page = await openHome(app, DESKTOP);
  await clickInSidebar(page, 'long-conversation');
  for (const [width, sign] of [
    [700, 'open-drawer'],
    [1280, 'icon-rail'],
  ] as const) {
    await page.setViewportSize({ width, height: 800 });
    await shown(page, sign).waitFor();
    await shown(page, chat('long-conversation')).waitFor();
  }
  await page.waitForURL((url) => url.search === '');
  await page.goBack();
  await shown(page, chat('welcome')).waitFor();
});
