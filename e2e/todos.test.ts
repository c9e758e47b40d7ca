/** The user's own todos, opened from the account's page. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { answerDialog, shown } from './support/page';
import { openAccount } from './support/sidebar';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

async function openTodos(window = DESKTOP): Promise<Page> {
  const page = await openHome(app, window);
  if (window === PHONE) await page.getByTestId('open-drawer').click();
  await openAccount(page);
  await page.getByTestId('settings-account-zen').click();
  await rows(page).first().waitFor();
  return page;
}

/** Loses the network once the form for a new todo, which is a page of its own, has loaded as well. */
async function openTodosOffline(): Promise<Page> {
  const page = await openHome(app, DESKTOP);
  await openAccount(page);
  const form = page.waitForResponse(
    async (answer) => answer.url().endsWith('.js') && (await answer.text()).includes('zen-new-title'),
  );
  await page.getByTestId('settings-account-zen').click();
  await form;
  await rows(page).first().waitFor();
  await page.context().setOffline(true);
  return page;
}

const rows = (page: Page) => page.getByTestId('screen-zen').getByTestId('todo-row');
const row = (page: Page, title: string) => rows(page).filter({ hasText: title });

/** The titles in their order on screen. */
const titles = (page: Page) =>
  rows(page).evaluateAll((all) =>
    all
      .map((one) => ({ top: one.getBoundingClientRect().top, title: one.textContent ?? '' }))
      .sort((a, b) => a.top - b.top)
      .map(({ title }) => title.split(' ')[0]),
  );

async function add(page: Page, title: string): Promise<void> {
  await page.getByTestId('zen-add').click();
  await page.getByTestId('zen-new-title').fill(title);
  await page.keyboard.press('Enter');
  await row(page, title).waitFor();
}

async function middleOf(page: Page, title: string) {
  const box = await row(page, title).boundingBox();
  if (!box) throw new Error(`"${title}" is not shown`);
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

test('a new user finds the todos, adds one, renames it, completes it and deletes it', async () => {
  const page = await openTodos(PHONE);
  expect(await titles(page)).toEqual(['Water', 'Cook', 'Return', 'Ask']);
  await page.getByTestId('screen-zen').getByRole('button', { name: 'Back' }).click();
  await page.getByTestId('settings-account-zen').click();
  await page.getByTestId('zen-add').click();
  await page.getByTestId('zen-new-title').press('Enter');
  // Enter alone does nothing: the field keeps the focus.
  await page.waitForTimeout(100);
  await page.keyboard.type('Buy twine ');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Enter');
  await row(page, 'Buy twine').getByTestId('todo-open').click();

  const details = page.getByTestId('screen-zen-view');
  await details.getByTestId('zen-title').click();
  await page.keyboard.type(' again');
  expect(await page.getByTestId('zen-title-input').inputValue()).toBe('Buy twine again');
  await page.getByTestId('zen-title-input').fill('Buy green twine');
  // Wherever the cursor is, the return key inserts no line break.
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.press('Enter');
  await details.getByTestId('todo-check').click();
  await details.getByRole('checkbox', { name: 'Buy green twine', checked: true }).click();
  await details.getByRole('checkbox', { checked: false }).waitFor();
  // Text that is still being edited is saved when the user leaves the page.
  await details.getByTestId('zen-title').click();
  await page.getByTestId('zen-title-input').fill('Buy red twine');
  await page.goBack();
  await row(page, 'Buy red twine').getByTestId('todo-open').click();
  await details.getByTestId('zen-delete').click();
  await expect.poll(() => titles(page)).toEqual(['Water', 'Cook', 'Return', 'Ask']);

  await row(page, 'Cook').getByTestId('todo-open').click();
  expect(await details.getByTestId('zen-linked-session').allInnerTexts()).toEqual([
    'Clover',
    'Collect recipes for beans',
  ]);
  await details.getByTestId('zen-linked-session').last().click();
  await shown(page, 'chat-list').getByText('The stew keeps for three days.').waitFor();
});

test('a todo can be written, and the account signed out, without a network', async () => {
  const page = await openTodosOffline();
  await add(page, 'Mend the fence');

  await page.goBack();
  await shown(page, 'settings-account-logout').click();
  await page.getByRole('dialog').getByText('1 task in Zen').waitFor();
  await answerDialog(page, 'Logout');
  await shown(page, 'browser-oauth-entry').waitFor();
  await Promise.all([page.waitForEvent('load'), page.context().setOffline(false)]);
  await shown(page, 'browser-oauth-entry').waitFor();
});

test('simultaneous changes in two windows are all kept, and todos can be reordered by mouse and touch', async () => {
  const [desk, phone] = await Promise.all([openTodos(), openTodos(PHONE)]);
  await Promise.all([add(desk, 'From the desk'), add(phone, 'By phone')]);
  await Promise.all([
    row(desk, 'Return').getByTestId('todo-check').click(),
    row(phone, 'Water').getByTestId('todo-check').click(),
  ]);
  for (const page of [desk, phone]) {
    await expect.poll(async () => [...(await titles(page))].sort()).toEqual(['Ask', 'By', 'Cook', 'From']);
  }

  // A row becomes transparent once a long press has picked it up.
  const isPickedUp = (page: Page) =>
    expect.poll(() => row(page, 'Ask').evaluate((one) => one.style.opacity)).toBe('0.5');
  const from = await middleOf(desk, 'Ask');
  await desk.mouse.move(from.x, from.y);
  await desk.mouse.down();
  await isPickedUp(desk);
  await desk.mouse.move(from.x, from.y - 70, { steps: 5 });
  await desk.mouse.up();
  for (const page of [desk, phone]) {
    await expect.poll(async () => (await titles(page)).slice(0, 2)).toEqual(['Ask', 'Cook']);
  }
  expect(new URL(desk.url()).pathname).toBe('/zen');

  const finger = await middleOf(phone, 'Ask');
  const screen = await phone.context().newCDPSession(phone);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    screen.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: y === undefined ? [] : [{ x: finger.x, y }],
    });
  await touch('touchStart', finger.y);
  await isPickedUp(phone);
  for (const moved of [20, 50, 80]) await touch('touchMove', finger.y + moved);
  await touch('touchEnd');
  for (const page of [desk, phone]) {
    await expect.poll(async () => (await titles(page)).slice(0, 2)).toEqual(['Cook', 'Ask']);
  }
});

test("a list that can't be loaded isn't shown as empty, and can be loaded again", async () => {
  const { faults, url } = app.platform;
  const page = await openHome(app, DESKTOP);
  await faults.cause({ answer: { to: '/v1/kv', status: 500, times: 10_000 } });
  await page.goto(`${url}/zen`);
  const failure = shown(page, 'load-error');
  await failure.waitFor();
  await faults.clear();
  // The list may load by itself just before the press.
  const reload = failure.getByRole('button', { name: 'Reload' });
  await Promise.race([reload.click(), failure.waitFor({ state: 'detached' })]);
  await rows(page).first().waitFor();
});

test('a todo that is written without a network is there after the app was closed', async () => {
  const page = await openTodosOffline();
  await add(page, 'Oil the gate');
  await row(page, 'Oil the gate').waitFor();
  const next = await page.context().newPage();
  await page.close();
  await next.context().setOffline(false);
  await next.goto(`${app.platform.url}/zen`);
  await row(next, 'Oil the gate').waitFor();
  const elsewhere = await openTodos(PHONE);
  await row(elsewhere, 'Oil the gate').waitFor();
});
