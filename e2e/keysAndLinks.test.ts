/**
 * Opening a conversation without a pointer: with the command palette, and through links and notifications on the
 * desktop.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, signIn, startTestApp, type TestApp } from './support/app';

/** A key that was meant for something else answers no request that has just come. */
const KEYS_COUNT_AFTER_MS = 500;

let app: TestApp;
let xena: { id: string; mainThreadId: string };
let threadId: string;

const onMachine = async <Answer>(method: string, params: Record<string, unknown>) =>
  (await app.platform.machine.call({ scope: app.platform.machine.id, method, params })) as Answer;

const conversation = (page: Page, id: string) =>
  page.getByTestId(`conversation-${id}`).filter({ visible: true });

beforeAll(async () => {
  app = await startTestApp();
  const persona = { name: 'Xena', color: '#FF9500', memoryMode: 'shared' };
  ({ wobba: xena } = await onMachine<{ wobba: typeof xena }>('wobba-create', persona));
  ({ threadId } = await onMachine<{ threadId: string }>('wobba-task-create', {
    wobbaId: xena.id,
    projectDir: '~',
  }));
});
afterAll(() => app.close());

test('the palette works with the keyboard alone', async () => {
  const page = await app.open(DESKTOP);
  await page.evaluate(() =>
    localStorage.setItem('default/local-settings', 's{"commandPaletteEnabled":true}'),
  );
  await page.reload();
  await signIn(page, app.platform.account);
  await conversation(page, 'welcome').waitFor();

  const palette = page.getByTestId('command-palette');
  const selected = () => palette.getByRole('option', { selected: true }).innerText();
  const open = async () => {
    await page.keyboard.press('Control+k');
    await palette.waitFor();
  };

  for (const key of ['Escape', 'Control+k']) {
    await open();
    await page.keyboard.press(key);
    await palette.waitFor({ state: 'detached' });
  }

  await open();
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('ArrowDown');
  await expect.poll(selected).toContain('View All Sessions');
  await palette.getByText('Navigation').click();
  await page.keyboard.type('XENA');
  await expect.poll(selected).toContain('Xena');
  await page.keyboard.press('Enter');
  await conversation(page, xena.mainThreadId).waitFor();

  await open();
  await page.keyboard.press('Enter');
  await conversation(page, xena.mainThreadId).waitFor({ state: 'detached' });
  const { sessions } = await onMachine<{ sessions: { id: string }[] }>('list-sessions', {});
  await conversation(page, sessions.at(-1)?.id ?? '').waitFor();

  const run = async (query: string, sessionId: string) => {
    await open();
    await page.keyboard.type(query);
    await expect.poll(selected).toContain(query);
    await page.keyboard.press('Enter');
    await conversation(page, sessionId).waitFor();
  };
  await run('View All', 'welcome');
  // In a smaller window the home itself shows every conversation.
  await open();
  await page.setViewportSize({ width: 1100, height: 800 });
  await page.getByTestId('open-drawer').waitFor();
  // The composer of the new page has requested the focus beneath the palette.
  await page.getByTestId('chat-composer').waitFor();
  await page.keyboard.type('Xena');
  await expect.poll(selected).toContain('Xena');
  await page.keyboard.press('Enter');
  await conversation(page, xena.mainThreadId).waitFor();
  await run('View All', 'welcome');
});

test('the focus is in the composer after a card was answered, on the next option after an arrow key, and on the row that led to a page after going back', async () => {
  const page = await app.open(DESKTOP, '/desktop');
  const shown = (testId: string) => page.getByTestId(testId).filter({ visible: true });
  const focused = () => page.evaluate(() => document.activeElement?.getAttribute('data-testid'));
  const press = async (testId: string) => {
    await shown(testId).focus();
    await page.keyboard.press('Enter');
  };

  await shown('chat-composer').fill('run echo once');
  await page.keyboard.press('Enter');
  await shown('permission-allow').focus();
  const ring = await shown('permission-allow').evaluate((button) => getComputedStyle(button).outline);
  expect(ring).toContain('solid 2px');
  await page.waitForTimeout(KEYS_COUNT_AFTER_MS);
  await page.keyboard.press('Enter');
  await expect.poll(focused).toBe('chat-composer');

  await shown('chat-composer').fill('a PIN, please');
  await page.keyboard.press('Enter');
  await shown('secret-prompt-input').fill('1234');
  await page.keyboard.press('Enter');
  await expect.poll(focused).toBe('chat-composer');

  await shown('chat-composer').fill('passwords, please');
  await page.keyboard.press('Enter');
  await shown('secret-prompt-input').focus();
  for (const label of ['PIN of the garden gate', 'Code of the seed safe', 'Password of the radio']) {
    await page.locator(`[placeholder="${label}"]:focus`).waitFor();
    if (label.startsWith('PIN')) await shown('secret-prompt-decline').focus();
    else await page.keyboard.type('1234');
    await page.waitForTimeout(KEYS_COUNT_AFTER_MS);
    await page.keyboard.press('Enter');
  }
  await expect.poll(focused).toBe('chat-composer');

  await shown('chat-composer').fill('question');
  await page.keyboard.press('Enter');
  await shown('question-option').first().focus();
  await page.keyboard.press('ArrowDown');
  await page.locator('[data-testid=question-option]:focus[aria-checked=true]').getByText('Beans').waitFor();

  await press('open-settings');
  await press('settings-theme');
  const pageInFront = () => page.evaluate(() => [document.activeElement?.tagName, document.title]);
  await expect.poll(pageInFront).toEqual(['H1', expect.stringMatching(/^Theme · /)]);
  await shown('screen-settings-theme').waitFor();
  // The heading stands above the part that scrolls.
  await page.keyboard.press('PageDown');
  await expect
    .poll(() => shown('screen-settings-theme').evaluate((list) => list.scrollTop))
    .toBeGreaterThan(0);
  // Back, forth and back, faster than the focus follows.
  for (const steps of [-1, 1, -1]) {
    await page.evaluate((by) => history.go(by), steps);
    await shown(steps < 0 ? 'settings-theme' : 'screen-settings-theme').waitFor();
  }
  await expect.poll(focused).toBe('settings-theme');
});

test('after a press beside all fields, letters go on where the user was, and never from a password into a message', async () => {
  const page = await app.open(DESKTOP);
  await signIn(page, app.platform.account);
  const shown = (testId: string) => page.getByTestId(testId).filter({ visible: true });

  await shown('new-wobba').click();
  await shown('new-wobba-name').fill('Basil');
  await shown('new-wobba-workdir').fill('~/herbs');
  await page.getByRole('dialog').getByRole('heading').click();
  await page.keyboard.type('/green');
  expect(await shown('new-wobba-workdir').inputValue()).toBe('~/herbs/green');

  await page.goto(`${app.platform.url}/session/clover-main/task-thread/clover-beans`);
  const thread = shown('task-panel-thread');
  await thread.getByTestId('chat-composer').waitFor();
  const pressBeside = () => thread.getByTestId('chat-list').click({ position: { x: 4, y: 200 } });
  await pressBeside();
  await page.keyboard.type('beans');
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.evaluate(() => navigator.clipboard.writeText(' and peas'));
  await pressBeside();
  await page.keyboard.press('Control+v');
  expect(await thread.getByTestId('chat-composer').inputValue()).toBe('beans and peas');

  await page.goto(`${app.platform.url}/session/empty-conversation`);
  await shown('chat-composer').fill('a PIN, please');
  await page.keyboard.press('Enter');
  await shown('secret-prompt-input').waitFor();
  await shown('secret-prompt-purpose').click();
  await page.keyboard.type('1234');
  expect(await shown('chat-composer').inputValue()).toBe('');
});

test('on the desktop, links and clicked notifications open their conversation, and the host learns which one is shown', async () => {
  const page = await app.open(DESKTOP, '/desktop');
  await conversation(page, 'welcome').waitFor();

  let attendedId: unknown;
  page.on('request', (request) => {
    if (request.url().includes('/update_attention_state?'))
      attendedId = request.postDataJSON().args.activeSessionId;
  });
  const shows = async (id: string) => {
    await conversation(page, id).waitFor();
    await expect.poll(() => attendedId).toBe(id);
  };
  const emitHostEvent = (event: string, payload: unknown) =>
    page.request.post(
      `${app.platform.url}/desktop/commands/plugin:event|emit${new URL(app.platform.desktopUrl).search}`,
      {
        data: { window: 'system', call: 1, args: { event, payload } },
      },
    );

  await page.goto(`${app.platform.desktopUrl}&link=norvo://session/${xena.mainThreadId}`);
  await shows(xena.mainThreadId);
  await emitHostEvent('deep-link://new-url', ['no link', 'norvo://session/welcome']);
  await shows('welcome');
  await emitHostEvent('notification-clicked', { wobbaId: xena.id, threadId });
  await shows(threadId);
  await emitHostEvent('notification-clicked', { wobbaId: xena.id });
  await shows(xena.mainThreadId);

  // When a persona is deleted elsewhere, the home beneath it shows again, and not a new one.
  const home = await page.getByTestId('conversation-welcome').elementHandle();
  await emitHostEvent('wobba-updated', { wobbaId: xena.id, deleted: true });
  await shows('welcome');
  expect(await home?.isVisible()).toBe(true);
});
