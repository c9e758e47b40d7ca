import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, signIn, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { clickInSidebar } from './support/sidebar';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

test('the sidebar keeps the width it was dragged to, within what the window has room for', async () => {
  const page = await app.open(DESKTOP);
  const width = async () => (await page.getByTestId('sidebar').boundingBox())?.width;
  await signIn(page, app.platform.account);

  await page.getByTestId('sidebar-grip').hover();
  await page.mouse.down();
  await page.mouse.move(900, 300);
  await page.mouse.up();
  await page.reload();
  await expect.poll(width).toBe(520);

  await page.setViewportSize({ width: 1000, height: 1100 });
  await expect.poll(width).toBe(450);
  await page.setViewportSize({ width: 560, height: 1400 });
  await page.getByTestId('sidebar-toggle').click();
  await clickInSidebar(page, 'long-conversation');
  await page.getByTestId('conversation-long-conversation').waitFor();
  await page.getByTestId('sidebar-backdrop').click({ position: { x: 500, y: 300 } });
  await page.getByTestId('wobba-sidebar').waitFor({ state: 'detached' });
});

test("a phone's drawer opens by a swipe from the edge, and leads to the other personas", async () => {
  const page = await app.open(PHONE);
  await signIn(page, app.platform.account);
  await page.getByTestId('chat-composer').waitFor();
  await page.locator('#startup').waitFor({ state: 'detached' });

  const browser = await page.context().newCDPSession(page);
  for (const [step, x] of [5, 25, 120, 260].entries()) {
    const type = step === 0 ? 'touchStart' : 'touchMove';
    await browser.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x, y: 400 }] });
  }
  await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });

  await clickInSidebar(page, 'clover-main');
  await page.getByTestId('conversation-clover-main').waitFor();
  await page.getByTestId('push-drawer').waitFor({ state: 'hidden' });

  await page.getByTestId('open-drawer').press('Enter');
  await page.locator('[data-testid=push-drawer]:focus').press('Escape');
  await page.locator('[data-testid=open-drawer]:focus').waitFor();
  await page.getByTestId('push-drawer').waitFor({ state: 'hidden' });
});

test('a conversation that loads late leaves the focus to whoever searches in the sidebar', async () => {
  const page = await openHome(app, DESKTOP);
  await app.platform.faults.cause({ answer: { to: 'wobba-threads', delayMs: 2000 } });
  await page.goto(`${app.platform.url}/session/short-conversation`);
  const search = page.getByTestId('sidebar-search');
  await search.pressSequentially('ra');
  await page.getByTestId('conversation-short-conversation').getByTestId('chat-composer').waitFor();
  await page.keyboard.type('in');
  expect(await search.inputValue()).toBe('rain');
});

test('a conversation that the user has left is removed from memory', async () => {
  const page = await openHome(app, DESKTOP);
  await clickInSidebar(page, 'short-conversation');
  const conversation = page.getByTestId('conversation-short-conversation');
  await conversation.getByTestId('chat-list').waitFor();
  const left = await conversation.evaluateHandle((element) => new WeakRef(element));

  // Moves the pointer from the messages to the sidebar, and on to other messages.
  await conversation.getByTestId('chat-list').hover();
  await clickInSidebar(page, 'welcome');
  await page.getByTestId('conversation-welcome').getByTestId('chat-list').hover();
  await conversation.waitFor({ state: 'detached' });
  const browser = await page.context().newCDPSession(page);
  const isInMemory = async () => {
    await browser.send('HeapProfiler.collectGarbage');
    return left.evaluate((reference) => reference.deref() !== undefined);
  };
  await expect.poll(isInMemory, { timeout: 10_000 }).toBe(false);
});

test("a link to another machine's conversation stays there, though it switches the machine", async () => {
  const page = await app.open(DESKTOP);
  await page.route('**/v1/machines', async (route) => {
    const [own] = await (await route.fetch()).json();
    await route.fulfill({ json: [own, { ...own, id: 'other', active: false, activeAt: 0 }] });
  });
  await signIn(page, app.platform.account);
  await page.getByTestId('chat-composer').waitFor();

  await page.goto(`${app.platform.url}/session/long-conversation?machineId=other`);
  await page.getByTestId('machine-selector').getByText('offline').waitFor();
  await page.getByTestId('conversation-long-conversation').getByTestId('chat-list').waitFor();
  expect(page.url()).toContain('/session/long-conversation');
});

test('the sidebar is collapsed and searched, and its threads are renamed and archived', async () => {
  const page = await openHome(app);
  await page.getByTestId('sidebar-more').click();
  await page.getByTestId('collapse-sidebar').click();
  await page.getByTestId('wobba-sidebar').waitFor({ state: 'detached' });
  await page.getByTestId('chats-pill').click();

  await clickInSidebar(page, 'clover-main');
  await page.getByTestId('conversation-clover-main').waitFor();
  await page.getByTestId('sidebar-search').fill('Gauge');
  const gauge = page.getByTestId('sidebar-row-clover-rain');
  await gauge.waitFor();
  expect(await page.getByTestId(/^sidebar-row-/).count()).toBe(1);
  await page.getByTestId('sidebar-search-clear').click();
  await page.getByTestId('thread-history').click();
  // No other row may move under the pointer between two clicks.
  await page.getByTestId('sidebar-row-clover-shed').dblclick();
  await page.getByTestId('conversation-clover-shed').waitFor();

  const choose = async (entry: string) => {
    await gauge.click({ button: 'right' });
    await page.getByRole('menuitem', { name: entry, exact: true }).click();
  };
  const rename = async (name: string, lastKey: string) => {
    await choose('Rename');
    await page.getByTestId('thread-name').fill(name);
    await page.keyboard.press(lastKey);
    await page.locator('[data-testid=sidebar-row-clover-rain]:focus').waitFor();
  };
  await rename('Never mind', 'Escape');
  await gauge.getByText('Read the rain gauge').waitFor();
  const title = 'Repair the rain gauge (urgent!). Then read it';
  await rename(title, 'Enter');
  await gauge.getByText(title).waitFor();
  await choose('Rename');
  expect(await page.getByTestId('thread-name').inputValue()).toBe(title);
  await page.keyboard.press('Escape');

  await choose('Pin');
  await choose('Unpin');
  await gauge.press('Shift+F10');
  await page.getByRole('menuitem', { name: 'Archive', exact: true }).press('Enter');
  await gauge.waitFor({ state: 'detached' });
  await page.locator('[data-testid^=sidebar-row-]:focus').waitFor();
  await page.getByTestId('sidebar-row-clover-beans').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Archive', exact: true }).click();
  await page.locator('[data-testid=chat-composer]:focus').waitFor();

  await page.getByTestId(/^thread-folder-/).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Archive Project' }).click();
  const question = page.getByRole('dialog');
  await question.getByText('This archives all 2 conversations').waitFor();
  await question.getByRole('button', { name: 'Archive Project' }).click();
  await page.getByText('No threads yet').waitFor();
});

test('a long list of threads mounts further rows as the user scrolls, down to its end', async () => {
  const threads = 200;
  const ownApp = await startTestApp();
  try {
    const { machine } = ownApp.platform;
    const params = { wobbaId: 'default', projectDir: '~' };
    for (let n = 0; n < threads; n++) {
      await machine.call({ scope: machine.id, method: 'wobba-task-create', params });
    }
    const page = await openHome(ownApp, DESKTOP);
    const rows = page.getByTestId(/^sidebar-row-/);
    const history = page.getByTestId('thread-history');
    await history.click();
    await history.waitFor({ state: 'detached' });
    expect(await rows.count()).toBeLessThan(threads);

    await rows.last().hover();
    await expect
      .poll(async () => {
        await page.mouse.wheel(0, 2000);
        return history.isVisible();
      })
      .toBe(true);
    expect(await rows.count()).toBeGreaterThan(threads);
  } finally {
    await ownApp.close();
  }
});
