/** The settings, and that each one has its effect, also after a reload. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PHONE, PHONE_BROWSER, signIn, startTestApp, type TestApp } from './support/app';
import { chatList, openChat, openHome, send } from './support/chatList';
import { answerDialog, answerRequest, shown } from './support/page';
import { clickInSidebar } from './support/sidebar';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app.close());

const turn = (page: Page, setting: string) => shown(page, `setting-${setting}`).click();
const composer = (page: Page) => shown(page, 'chat-composer');

test('the settings lead back to the thread that they were opened from', async () => {
  const page = await openHome(app);
  await clickInSidebar(page, 'clover-main');
  await clickInSidebar(page, 'clover-beans');
  const thread = shown(page, 'conversation-clover-beans');
  await thread.waitFor();

  const entries = await page.evaluate(() => history.length);
  await page.getByTestId('open-settings').click();
  await shown(page, 'screen-settings').waitFor();
  await page.waitForFunction((before) => history.length > before, entries);
  await page.goBack();
  await thread.waitFor();

  await page.getByTestId('open-settings').click();
  await shown(page, 'settings-nav-about').click();
  await page.waitForURL('**/settings/about');
  await page.getByTestId('settings-back-to-app').click();
  await thread.waitFor();
  await page.goBack();
  await shown(page, 'conversation-clover-main').waitFor();
  await page.goForward();
  await thread.waitFor();
});

test('the sidebar leads through the settings and back, and finds them by name', async () => {
  const page = await openHome(app);
  await page.evaluate(() => localStorage.setItem('default/changelog-last-viewed-version', 'n1'));
  await page.getByTestId('open-settings').click();
  await page.waitForURL('**/settings/appearance');
  await shown(page, 'settings-quota-balance').getByText('¥').waitFor();
  await shown(page, 'settings-profile-card').click();
  await shown(page, 'screen-settings-account').waitFor();

  await shown(page, 'settings-nav-about-dot').waitFor();
  await shown(page, 'settings-nav-about').click();
  await shown(page, 'settings-whats-new').click();
  await page.getByText('Version 2').waitFor();
  await page.goBack();
  await shown(page, 'settings-nav-about').waitFor();
  expect(await page.getByTestId('settings-nav-about-dot').count()).toBe(0);

  await page.getByTestId('settings-search-input').fill('KEYB');
  expect(await page.getByTestId(/^settings-nav-/).count()).toBe(1);
  await page.getByTestId('settings-nav-shortcuts').click();
  await shown(page, 'screen-settings-shortcuts').waitFor();
  await page.getByTestId('settings-search-input-clear').click();
  await page.getByTestId('settings-back-to-app').click();
  await chatList(page).waitFor();
  // Shows the existing home, and not a second one on top of it.
  expect(await page.getByTestId('chat-list').count()).toBe(1);
  expect(await page.getByTestId('settings-back-to-app').isVisible()).toBe(false);
});

test('signing out leads to the sign-in, not back to an earlier settings page', async () => {
  const page = await openHome(app);
  await page.getByTestId('open-settings').click();
  await shown(page, 'settings-nav-mcp').click();
  await page.waitForURL('**/settings/mcp');
  await page.reload();
  await page.getByTestId('settings-back-to-app').click();
  await clickInSidebar(page, 'clover-main');
  await shown(page, 'conversation-clover-main').waitFor();
  await page.getByTestId('open-settings').click();
  await page.waitForURL('**/settings/appearance');
  await shown(page, 'settings-nav-account').click();
  await shown(page, 'settings-account-logout').click();
  await answerDialog(page, 'Logout');
  await shown(page, 'browser-oauth-entry').waitFor();
  await page.waitForURL(`${app.platform.url}/`);
});

test('appearance and language apply at once and after a reload', async () => {
  const page = await app.open(PHONE_BROWSER);
  await signIn(page, app.platform.account);
  await chatList(page).waitFor();
  await page.goto(`${app.platform.url}/settings/appearance`);
  const background = () => page.evaluate(() => getComputedStyle(document.body).backgroundColor);
  const light = await background();

  await shown(page, 'settings-appearance-mode').click();
  await shown(page, 'settings-appearance-mode').getByText('Always use light theme').waitFor();
  await shown(page, 'settings-appearance-mode').click();
  await expect.poll(background).not.toBe(light);
  await shown(page, 'settings-avatar-style').click();

  await shown(page, 'settings-language').click();
  await shown(page, 'settings-language-de').click();
  await page.getByText('Aus den Geräteeinstellungen erkennen').waitFor();
  await page.reload();
  await shown(page, 'settings-language-de').waitFor();
  await page.goto(`${app.platform.url}/settings/appearance`);
  await shown(page, 'settings-language').getByText('Deutsch').waitFor();
  await shown(page, 'settings-avatar-style').getByText('Verpixelt').waitFor();
  expect(await background()).not.toBe(light);
  // A missing text would show its key.
  expect(await page.innerText('body')).not.toMatch(/\b[a-z]+[A-Z]\w*\.\w/);
});

test('a keyboard shortcut works while it is on', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/settings/shortcuts`);
  await turn(page, 'commandPaletteEnabled');
  await turn(page, 'agentInputEnterToSend');
  await page.reload();
  await shown(page, 'screen-settings-shortcuts').waitFor();
  await page.getByTestId('settings-back-to-app').click();

  await composer(page).fill('one');
  await composer(page).press('Enter');
  await page.keyboard.type('two');
  expect(await composer(page).inputValue()).toBe('one\ntwo');
  await composer(page).fill('');
  await page.keyboard.press('Control+k');
  await page.getByTestId('command-palette').waitFor();
});

test('conversations follow their settings', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/settings/appearance`);
  for (const setting of ['viewInline', 'showLineNumbersInToolViews']) await turn(page, setting);
  await page.getByTestId('settings-back-to-app').click();
  await send(page, 'edit the list');
  await answerRequest(shown(page, 'permission-allow'));
  await chatList(page).getByText('I changed one line').waitFor();
  // Without the setting, the steps would have to be expanded first.
  const card = chatList(page).getByTestId('tool-view').last();
  await card.getByRole('button', { expanded: false }).first().click();
  await card.getByText('[x]').waitFor();
  expect(await card.innerText()).toMatch(/\b1\b/);
});

test('a setting folds the rest of a plan', async () => {
  const page = await openChat(app, 'clover-main', PHONE);
  await send(page, 'old chores');
  await page.getByText('Open the app anew').waitFor();
  await page.goto(`${app.platform.url}/settings/appearance`);
  await turn(page, 'expandTodos');
  await page.goto(`${app.platform.url}/session/clover-main/details?section=todos`);
  await page.getByTestId('todo-in_progress').waitFor();
  expect(await page.getByTestId('todo-pending').count()).toBe(0);
  await page.getByTestId('todos-pending').click();
  await page.getByTestId('todo-pending').first().waitFor();
});
