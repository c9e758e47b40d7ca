/** The browser's Back and Forward lead through everything that the user has opened. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE_BROWSER, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { answerDialog, shown } from './support/page';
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
      [chooseInDrawer('pip-main'), chat('pip-main')],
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

test.each([
  ['a dialog', DESKTOP, 'new-wobba', 'new-wobba-dialog'],
  ['a menu', DESKTOP, 'composer-plus-button', 'composer-plus-menu'],
  ["a phone's drawer", PHONE_BROWSER, 'open-drawer', 'close-drawer'],
  ['the menu of a message', PHONE_BROWSER, 'agent-bubble', 'selection-menu'],
] as const)('Back closes %s and stays on the page', async (_what, window, opener, layer) => {
  const page = await openHome(app, window);
  const closeByBack = async () => {
    const address = page.url();
    // A message takes a long press.
    await shown(page, opener).first().click({ delay: 600 });
    await shown(page, layer).waitFor();
    await page.goBack();
    await shown(page, layer).waitFor({ state: 'detached' });
    expect(page.url()).toBe(address);
  };
  // The entry before it belongs to the server's page.
  await closeByBack();
  if (window === DESKTOP) await clickInSidebar(page, 'clover-main');
  else await chooseInDrawer('clover-main')(page);
  await shown(page, chat('clover-main')).waitFor();
  await closeByBack();
  await shown(page, chat('clover-main')).waitFor();
  await page.goBack();
  await shown(page, chat('welcome')).waitFor();
});

test.each([
  ['phone', PHONE_BROWSER, 'clover-rain', 'glass-header-profile', 'clover-main'],
  ['desktop', DESKTOP, 'empty-conversation', 'header-progress', 'welcome'],
] as const)(
  'a conversation archived from its details is left on a %s, and Back does not return to it',
  async (_, window, archived, details, next) => {
    const page = await openHome(app, window);
    await page.goto(`${app.platform.url}/session/${archived}`);
    await press(details)(page);
    await page.getByRole('tab', { name: 'Overview' }).click();
    await page.getByText('Archive Session', { exact: true }).click();
    await answerDialog(page, 'Archive Session');
    await shown(page, chat(next)).waitFor();
    await page.goBack();
    await shown(page, chat('welcome')).waitFor();
  },
);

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

test('pressing the icon of the page on screen again adds no entry', async () => {
  const page = await openHome(app, DESKTOP);
  for (const [icon, place] of [
    ['open-scheduled-tasks', 'screen-scheduled-tasks'],
    ['open-settings', 'settings-profile-card'],
  ] as const) {
    await press(icon)(page);
    await shown(page, place).waitFor();
    await press(icon)(page);
    await page.goBack();
    await shown(page, chat('welcome')).waitFor();
  }
});

test('a layout that changes with the window leaves no trace', async () => {
  const page = await openHome(app, DESKTOP);
  await clickInSidebar(page, 'long-conversation');
  await shown(page, chat('long-conversation')).waitFor();
  await clickInSidebar(page, 'clover-main');
  await shown(page, chat('clover-main')).waitFor();
  const entries = await page.evaluate(() => history.length);
  for (const [width, address] of [
    [700, '/?session=clover-main'],
    [1280, '/wobba/clover'],
    [700, '/?session=clover-main'],
  ] as const) {
    await page.setViewportSize({ width, height: 800 });
    await page.waitForURL(`${app.platform.url}${address}`);
    await shown(page, chat('clover-main')).waitFor();
  }
  expect(await page.evaluate(() => history.length)).toBe(entries);
  for (const conversation of ['long-conversation', 'welcome']) {
    await page.goBack();
    await shown(page, chat(conversation)).waitFor();
  }
});

test('after a reload, Back leads to the threads that one persona showed', async () => {
  const page = await openHome(app, DESKTOP);
  const threads = ['clover-main', 'clover-beans', 'clover-main'];
  for (const thread of threads) {
    await clickInSidebar(page, thread);
    await shown(page, chat(thread)).waitFor();
  }
  await page.reload();
  await shown(page, chat('clover-main')).waitFor();
  for (const place of ['clover-beans', 'clover-main', 'welcome']) {
    await page.goBack();
    await shown(page, chat(place)).waitFor();
  }
});

test.each([
  ['desktop', DESKTOP, choose],
  ['phone', PHONE_BROWSER, chooseInDrawer],
] as const)(
  'Back while the page still loads leads to the conversation before on a %s',
  async (_, window, open) => {
    const page = await openHome(app, window);
    for (const conversation of ['pip-main', 'clover-main', 'welcome']) {
      await open(conversation)(page);
      await shown(page, chat(conversation)).waitFor();
    }
    // The router writes to the history as soon as it has read the address.
    await page.addInitScript(() => {
      const { replaceState } = history;
      history.replaceState = (...entry) => {
        replaceState.apply(history, entry);
        if (sessionStorage.getItem('went-back')) return;
        sessionStorage.setItem('went-back', 'yes');
        history.back();
      };
    });
    for (const conversation of ['clover-main', 'pip-main']) {
      await page.evaluate(() => sessionStorage.removeItem('went-back'));
      await page.reload({ waitUntil: 'commit' });
      await shown(page, chat(conversation)).waitFor();
    }
    for (const conversation of ['clover-main', 'welcome']) {
      await page.goForward();
      await shown(page, chat(conversation)).waitFor();
    }
  },
);
