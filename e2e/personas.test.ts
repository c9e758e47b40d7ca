import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, signIn, startTestApp, type TestApp } from './support/app';
import { send } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const shows = (page: Page, sessionId: string) =>
  page.getByTestId(`conversation-${sessionId}`).filter({ visible: true }).waitFor();
const button = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true });

test.each([
  ['phone', PHONE],
  ['desktop', DESKTOP],
])('on a %s a persona is created and deleted', async (device, window) => {
  const onPhone = device === 'phone';
  const page = await app.open(window);
  const row = (name: string) => page.getByTestId(/^sidebar-row-/).filter({ hasText: name });
  const openSidebar = async () => {
    if (onPhone) await page.getByTestId('open-drawer').filter({ visible: true }).click();
  };
  await signIn(page, app.platform.account);
  await shows(page, 'welcome');

  await openSidebar();
  await page.getByTestId('new-wobba').click();
  await page.getByTestId('new-wobba-create').click();
  await page.getByRole('alert').getByText('Enter a name').waitFor();
  await page.getByTestId('new-wobba-name').fill('Basil');
  await page.getByTestId('wobba-color-2').click();
  await page.getByTestId('new-wobba-browse').click();
  await page.getByTestId('directory-picker-name').fill(`herbs-${device}`);
  await page.getByTestId('directory-picker-create').click();
  await expect
    .poll(() => page.getByTestId('new-wobba-workdir').inputValue())
    .toMatch(new RegExp(`/herbs-${device}$`));
  await page.getByTestId('new-wobba-create').click();
  await page.getByTestId('new-wobba-dialog').waitFor({ state: 'detached' });
  await send(page, 'Hello Basil');
  await page.getByTestId('chat-list').filter({ visible: true }).getByText('Hello Basil').waitFor();

  await openSidebar();
  expect(await row('Basil').getAttribute('aria-current')).toBe('page');
  // A long press asks in a dialog, a mouse has a menu.
  await row('Basil').click(onPhone ? { delay: 800 } : { button: 'right' });
  if (onPhone) await button(page, 'Delete Wobba').click();
  else await page.getByRole('menuitem', { name: 'Delete Wobba' }).click();
  await page.getByRole('dialog').getByText('no files in your local project folder').waitFor();
  await button(page, 'Delete').click();
  await row('Basil').waitFor({ state: 'detached' });
  await shows(page, 'welcome');
});

test('the finger that opened a dialog by a long press presses none of its buttons when it is lifted', async () => {
  const page = await app.open(PHONE);
  await signIn(page, app.platform.account);
  await shows(page, 'welcome');
  await page.getByTestId('open-drawer').filter({ visible: true }).click();
  const row = page.getByTestId('sidebar-row-pip-main');
  const middleOf = async (view: Locator) => {
    const { y = 0, height = 0 } = (await view.boundingBox()) ?? {};
    return y + height / 2;
  };

  // The dialog opens in the middle of the window. At this height, its button covers the row.
  await row.click({ delay: 800 });
  const above = (await middleOf(button(page, 'Delete Wobba'))) - (await middleOf(row));
  await button(page, 'Cancel').click();
  await page.setViewportSize({ width: 390, height: 844 - 2 * Math.round(above) });

  const devtools = await page.context().newCDPSession(page);
  const touchPoints = [{ x: 195, y: await middleOf(row) }];
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  await button(page, 'Delete Wobba').waitFor();
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await button(page, 'Delete Wobba').press('Enter');
  await button(page, 'Delete').waitFor();
});

test('in the sidebar, a long press opens a menu that stays open for a thread, and asks whether to delete a persona', async () => {
  const page = await app.open({ ...PHONE, ...DESKTOP });
  await signIn(page, app.platform.account);
  await shows(page, 'welcome');
  await page.getByTestId('thread-history').tap();
  const thread = await page.getByTestId('sidebar-row-empty-conversation').boundingBox();

  const devtools = await page.context().newCDPSession(page);
  const touchPoints = [{ x: 100, y: (thread?.y ?? 0) + 10 }];
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  const rename = page.getByRole('menuitem', { name: 'Rename' });
  await rename.waitFor();
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await rename.tap();
  await page.getByTestId('thread-name').press('Escape');

  await page.getByTestId('sidebar-row-pip-main').click({ delay: 800 });
  await button(page, 'Delete').waitFor();
});

test('the sidebar shows which persona is working or has something unread', async () => {
  const page = await app.open(DESKTOP);
  const pipsFace = page.getByTestId('sidebar-row-pip-main').getByRole('img').first();
  await signIn(page, app.platform.account);
  await shows(page, 'welcome');

  await page.getByTestId('wobba-unread-pip').waitFor();
  await page.getByTestId('sidebar-row-pip-main').click();
  await shows(page, 'pip-main');
  await page.getByTestId('wobba-unread-pip').waitFor({ state: 'detached' });

  // When the user marks the visible conversation as unread, it stays unread until they return to it.
  await page.getByTestId('sidebar-row-pip-main').click({ button: 'right' });
  await page.getByText('Mark as Unread').click();
  await page.getByTestId('sidebar-row-clover-main').click();
  await shows(page, 'clover-main');
  await page.getByTestId('wobba-unread-pip').waitFor();
  await page.getByTestId('sidebar-row-pip-main').click();
  await page.getByTestId('wobba-unread-pip').waitFor({ state: 'detached' });

  await send(page, 'essay 1500');
  await page.getByTestId('sidebar-row-clover-main').click();
  await shows(page, 'clover-main');
  await expect.poll(() => pipsFace.getAttribute('aria-label')).toBe('Working…');
  await page.getByTestId('wobba-unread-pip').waitFor();

  await page.getByTestId('sidebar-row-pip-main').click();
  await shows(page, 'pip-main');
  await send(page, 'buy the seeds');
  await page.getByTestId('sidebar-row-clover-main').click();
  await expect.poll(() => pipsFace.getAttribute('aria-label')).toBe('Waiting');
});

test('personas whose computer does not answer keep their names, and no list looks empty', async () => {
  const { faults, url } = app.platform;
  const page = await app.open();
  const sidebar = page.getByTestId('wobba-sidebar');
  const failure = (title: string) => sidebar.getByTestId('load-error').filter({ hasText: title });
  await signIn(page, app.platform.account);
  await sidebar.getByText('Clover').waitFor();

  await faults.cause({ answer: { to: 'wobba-list', error: 'The disk is on fire', times: 99 } });
  await page.reload();
  await failure('Could not load your Wobbas').waitFor();
  await sidebar.getByText('Clover').waitFor();
  await shows(page, 'welcome');
  // The list is loaded again soon, without any event.
  await faults.clear();
  await failure('Could not load your Wobbas').waitFor({ state: 'detached', timeout: 15_000 });

  await faults.cause({ machineOffline: true });
  await page.goto(`${url}/wobba/clover`);
  await failure("Can't reach that computer").waitFor();
  expect(await sidebar.getByText('No threads yet').count()).toBe(0);
  await page.getByTestId('glass-header-profile').filter({ visible: true }).click();
  const details = page.getByTestId('conversation-details');
  await details.getByText('Clover', { exact: true }).waitFor();
  await details.getByTestId('load-error').waitFor();
  expect(await details.getByText('No tasks yet').count()).toBe(0);

  await faults.clear();
  await details.getByText('Paint the fence').waitFor();
  await failure('').waitFor({ state: 'detached' });
});

test('a phone leaves the conversation of a persona that is deleted elsewhere', async () => {
  const page = await app.open(PHONE);
  await signIn(page, app.platform.account);
  await shows(page, 'welcome');
  await page.getByTestId('open-drawer').filter({ visible: true }).click();
  await page.getByTestId('sidebar-row-pip-main').click();
  await shows(page, 'pip-main');

  const { machine } = app.platform;
  await machine.call({ scope: machine.id, method: 'wobba-delete', params: { wobbaId: 'pip' } });
  await shows(page, 'welcome');
});
