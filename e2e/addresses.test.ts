/*
 * Checks which screen an address leads to and where the ways back from it go, signed out and
 * signed in, in narrow and wide windows. The tests share one app with long conversations, but each
 * opens a page of its own and signs in there if it needs to. They wait for a screen's content
 * before reading the address or taking the next step, since redirects and layout changes finish
 * some time after the action that causes them.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, signIn, startTestApp, type TestApp } from './support/app';
import { shown } from './support/page';
import { clickInSidebar, openAccount } from './support/sidebar';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

// The page is the first one opened in this window, so the browser has no earlier screen of the
// app. The back button still has to lead to the home.
test('an inner page opened by its address, and reloaded there, has the home below it', async () => {
  const page = await app.open(undefined, '/dev/controls');
  await page.getByTestId('controls-page').waitFor();
  await page.reload();
  await page.getByTestId('controls-page').waitFor();
  await page.getByTestId('nav-header-back').click();
  await page.getByTestId('browser-oauth-entry').waitFor();
  expect(new URL(page.url()).pathname).toBe('/');
});

test("a language's texts are fetched when it is chosen, and no other's", async () => {
  const page = await app.open();
  // Lists the scripts that the page has loaded, reads their texts again and returns the phrases
  // found in them. The three phrases mean "forgot password" in simplified Chinese, traditional
  // Chinese and Russian, and each stands for its language's texts.
  const fetched = () =>
    page.evaluate(async () => {
      const names = performance.getEntriesByType('resource').map(({ name }) => name);
      const scripts = names.filter((name) => name.endsWith('.js'));
      const texts = await Promise.all(scripts.map(async (script) => (await fetch(script)).text()));
      return ['忘记密码', '忘記密碼', 'Забыли пароль'].filter((words) => texts.join().includes(words));
    });
  await page.getByTestId('browser-oauth-entry').waitFor();
  // This has to come before the switch. It shows that the first screen brings none of the three
  // languages along.
  expect(await fetched()).toEqual([]);
  await page.getByTestId('header-language-switch').click();
  await page.getByText('忘记密码').waitFor();
  expect(await fetched()).toEqual(['忘记密码']);
});

test('an address that no screen has leads to the home', async () => {
  const page = await app.open(undefined, '/nowhere/at/all');
  await page.getByTestId('browser-oauth-entry').waitFor();
  // The address is read only once below, so the start has to be over by then.
  await page.locator('#startup').waitFor({ state: 'detached' });
  expect(page.url()).toBe(`${app.platform.url}/`);
});

test('signed out, only the pages that need no account open, and all others lead to the sign-in', async () => {
  const page = await app.open(DESKTOP);
  // Each of these is opened by a full load, and has to end at the home's address with the sign-in
  // form.
  const needAccess = ['/session/welcome/files', '/ideas', '/skills', '/session/search', '/settings/machines'];
  for (const path of needAccess) {
    await page.goto(app.platform.url + path);
    await page.waitForURL(`${app.platform.url}/`);
    await shown(page, 'browser-oauth-entry').waitFor();
  }
  // The language can be chosen without an account, so this page must not redirect.
  await page.goto(`${app.platform.url}/settings/language`);
  await page.getByText('Current Language').waitFor();
  // There is no sidebar to leave by.
  await shown(page, 'nav-header-back').click();
  await shown(page, 'browser-oauth-entry').waitFor();
  // Shows the sign-in at its own address.
  await page.goto(`${app.platform.url}/session/welcome`);
  await shown(page, 'browser-oauth-entry').waitFor();
  expect(new URL(page.url()).pathname).toBe('/session/welcome');
});

// A phone shows the conversation as part of the home and names it in the query. A wide window
// keeps the conversation's own path.
test.each([
  ['phone', PHONE, '/?session=long-conversation'],
  ['desktop', DESKTOP, '/session/long-conversation'],
])('on a %s the address of a conversation shows it, or says that it is gone', async (_, window, shownAt) => {
  const page = await app.open(window);
  await signIn(page, app.platform.account);
  await page.getByTestId('conversation-welcome').waitFor();

  await page.goto(`${app.platform.url}/session/long-conversation`);
  await page.getByTestId('conversation-long-conversation').getByTestId('chat-list').waitFor();
  await page.waitForURL(app.platform.url + shownAt);

  // A thread that doesn't exist gets a message instead of a redirect or an empty screen.
  await page.goto(`${app.platform.url}/wobba/default/thread/never-was`);
  await page.getByText('This session has been permanently removed').waitFor();
});

test.each([
  ['phone', PHONE],
  ['desktop', DESKTOP],
])('on a %s the address of a call leads to the persona, or else to the default one', async (_, window) => {
  const page = await app.open(window);
  await signIn(page, app.platform.account);
  // A known persona opens its own conversation. An unknown name and a missing one both end at
  // `welcome`.
  for (const [path, conversation] of [
    ['/calls/pip', 'pip-main'],
    ['/calls/nobody', 'welcome'],
    ['/calls', 'welcome'],
  ]) {
    await page.goto(app.platform.url + path);
    // The filter passes over a conversation that is in the document but hidden.
    await page.getByTestId(`conversation-${conversation}`).filter({ visible: true }).waitFor();
  }
});

test('a conversation stays on screen while the window turns between wide and narrow', async () => {
  const page = await app.open(DESKTOP);
  // Below 1000 pixels the drawer's button takes the place of the sidebar. Waiting for it proves
  // that the layout has turned, so the check that follows can't be met by the old one.
  const turn = async (width: number, sessionId: string) => {
    await page.setViewportSize({ width, height: 800 });
    await page.getByTestId(width < 1000 ? 'open-drawer' : 'sidebar').waitFor();
    await shows(sessionId);
  };
  const shows = (id: string) => page.getByTestId(`conversation-${id}`).filter({ visible: true }).waitFor();
  await signIn(page, app.platform.account);
  await clickInSidebar(page, 'long-conversation');
  await shows('long-conversation');
  for (const width of [700, 1280, 700, 1280]) await turn(width, 'long-conversation');
  // The narrow layout names the conversation in the query. Back in the wide one, nothing of that
  // may remain.
  await page.waitForURL((url) => url.search === '');

  // The conversation also stays beneath another screen.
  await turn(700, 'long-conversation');
  await page.getByTestId('open-drawer').click();
  await openAccount(page);
  await page.waitForURL('**/settings/account');
  // The window turns while the account's page covers the conversation, so Back has to restore it
  // in a layout other than the one it was left in.
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.getByTestId('sidebar').waitFor();
  await page.goBack();
  await shows('long-conversation');

  // Opens a phone's link in a wide window.
  await page.goto(`${app.platform.url}/?session=long-conversation`);
  await shows('long-conversation');
});

/** The search covers what was shown, while the places of the icon rail replace it. */
async function openSearch(page: Page): Promise<void> {
  await page.getByTestId('sidebar-more').click();
  await page.getByTestId('open-session-search').click();
  await page.waitForURL('**/session/search');
}

test('a screen over a thread stays while the window turns, and Back leads to that thread', async () => {
  const { machine } = app.platform;
  const call = async <Answer>(method: string, params: Record<string, unknown>) =>
    (await machine.call({ scope: machine.id, method, params })) as Answer;
  const persona = { name: 'Xena', color: '#FF9500', memoryMode: 'shared' };
  // Creates a persona with a main thread and a task's thread, so that the test also has a pair of
  // threads outside the default persona.
  const { wobba } = await call<{ wobba: { id: string; mainThreadId: string } }>('wobba-create', persona);
  const task = { wobbaId: wobba.id, projectDir: '~' };
  const { threadId } = await call<{ threadId: string }>('wobba-task-create', task);

  const page = await app.open(DESKTOP);
  const shows = (id: string) => page.getByTestId(`conversation-${id}`).filter({ visible: true }).waitFor();
  // Waits for the sidebar alone, because the search covers the screen that has the drawer's
  // button.
  const turn = async (width: number) => {
    await page.setViewportSize({ width, height: 800 });
    await page.getByTestId('sidebar').waitFor({ state: width < 1000 ? 'hidden' : 'visible' });
  };
  await signIn(page, app.platform.account);
  // The home shows the first thread, and the persona's own route the second.
  for (const [persona, thread] of [
    ['welcome', 'long-conversation'],
    [wobba.mainThreadId, threadId],
  ] as const) {
    // The previous pair ended in a narrow window, where there is no sidebar to click in.
    await turn(1280);
    await clickInSidebar(page, persona);
    await clickInSidebar(page, thread);
    // The first round turns to narrow and back before leaving the search, so Back happens in the
    // wide layout. The second leaves it while narrow. They can't be swapped, because opening the
    // search needs the sidebar.
    for (const widths of [[700, 1280], [700]]) {
      await openSearch(page);
      for (const width of widths) await turn(width);
      // A trial click only checks that the field could be clicked. It fails if another screen lies
      // over the search.
      await page.getByTestId('session-search-field').click({ trial: true });
      await page.goBack();
      await shows(thread);
    }
  }
});

test("after the browser's Back, the way home stays inside the app", async () => {
  const page = await app.open(DESKTOP);
  const shows = (id: string) => page.getByTestId(`conversation-${id}`).filter({ visible: true }).waitFor();
  await signIn(page, app.platform.account);
  await shows('welcome');
  // Puts a page outside the app into the history, right before the conversation that is loaded
  // next.
  await page.goto('about:blank');
  await page.goto(`${app.platform.url}/session/long-conversation`);
  // Opening the search and leaving it with the browser's Back puts the conversation on screen
  // again, with the blank page directly behind it.
  await openSearch(page);
  await page.goBack();
  await shows('long-conversation');
  // Going home by one more step back would end on the blank page. The address checked next is the
  // app's own.
  await clickInSidebar(page, 'welcome');
  await page.waitForURL(`${app.platform.url}/`, { timeout: 20_000 });
  await shows('welcome');
});
