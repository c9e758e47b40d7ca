/** Pages of plugins: what they may do in the app, and what they may not. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { openEmptyConversation } from './support/chatList';
import { answerRequest, clickInFrame } from './support/page';

const PLUGIN = 'garden-journal';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const onMachine = (method: string, params: object) => {
  const { machine } = app.platform;
  return machine.call({ scope: machine.id, method, params: { pluginId: PLUGIN, ...params } });
};

const kept = async () => {
  const { data } = (await onMachine('plugin-rpc', { method: 'list' })) as { data: { text: string }[] };
  return data.map(({ text }) => text);
};

test("a page uses its plugin but can't reach the app, and messages from a page that replaces it are ignored", async () => {
  const { page, conversation } = await openEmptyConversation(app);
  await conversation.getByTestId('starter-garden-journal:journal').click();
  await page.getByTestId('plugin-setup-next').getByText('Install', { exact: true }).click();
  const opener = conversation.getByRole('button', { name: 'Garden Journal' });
  await opener.waitFor();
  for (const id of ['beans', 'peas', 'kale']) {
    await onMachine('plugin-rpc', { method: 'keep', params: { message_id: id, content: id } });
  }
  await opener.click();
  const journal = page.frameLocator('[data-testid="plugin-page"]');
  await clickInFrame(journal.locator('article', { hasText: 'beans' }).getByRole('button'));
  await expect.poll(kept).toEqual(['peas', 'kale']);

  const walls = await journal.locator('body').evaluate(() => {
    const attempt = (reach: () => unknown) => {
      try {
        return reach();
      } catch (error) {
        return error instanceof Error && error.name;
      }
    };
    return [attempt(() => localStorage.length), attempt(() => parent.document.title)];
  });
  expect(walls).toEqual([0, 'SecurityError']);

  const call = (id: string) => ({ __norvo: true, id, method: 'remove', params: { id } });
  const view = await (await page.getByTestId('plugin-page').elementHandle())?.contentFrame();
  await view?.evaluate(() => location.assign('about:blank'));
  await expect.poll(() => view?.url()).toBe('about:blank');
  await view?.evaluate((message) => {
    parent.postMessage(message, '*');
    parent.postMessage(JSON.stringify(message), '*', [new MessageChannel().port1]);
  }, call('peas'));
  // By the time that the app has closed the page and opened it again, it has received both messages.
  await page.getByRole('button', { name: 'Close' }).last().click();
  await opener.click();
  await clickInFrame(journal.locator('article', { hasText: 'kale' }).getByRole('button'));
  await expect.poll(kept).toEqual(['peas']);

  await page.goto(`${app.platform.url}/settings`);
  await page.getByTestId('nav-plugin-garden-journal-open-from-navigation').click();
  await journal.locator('article').waitFor();
  await journal.locator('body').evaluate(() => {
    const params = { action: 'key', title: 'Unlock the vault', placeholder: 'Master password' };
    const request = { __norvo: true, id: 1, method: 'platform.secureInput.prompt', params };
    Reflect.get(window, 'ReactNativeWebView').postMessage(JSON.stringify(request));
  });
  await page
    .getByRole('dialog', { name: 'Unlock the vault' })
    .getByText('For the plugin Garden Journal, not for the vault')
    .waitFor();
});

test('the desktop shows a page beside the conversation, brings it to the front when asked again, and closes it', async () => {
  const page = await app.open(DESKTOP, '/desktop');
  await page.getByTestId('conversation-welcome').waitFor();
  await page.goto(`${app.platform.url}/session/empty-conversation`);
  const conversation = page.getByTestId('conversation-empty-conversation');
  const open = async () => {
    await conversation.getByTestId('composer-plus-button').click();
    await page.getByText('Journal beside the chat').click();
  };
  const tabs = page.getByTestId(/^cef-pane-tab-[\da-f-]{36}$/);
  const journal = tabs.filter({ hasText: PLUGIN });
  await open();
  await journal.waitFor();
  await page.getByTestId('cef-pane-new-tab').click();
  await expect.poll(() => journal.getAttribute('aria-selected')).toBe('false');
  await open();
  await expect.poll(() => journal.getAttribute('aria-selected')).toBe('true');

  await page
    .getByTestId(/^cef-pane-tab-close-/)
    .first()
    .click();
  await journal.waitFor({ state: 'detached' });
  await open();
  await journal.waitFor();
});

test('a public page reads the conversation once it is allowed, and loses the permission when it reloads itself', async () => {
  const { machine } = app.platform;
  const page = await app.open(undefined, '/desktop');
  await page.getByTestId('chat-composer').filter({ visible: true }).waitFor();
  const query = new URLSearchParams({
    machineId: machine.id,
    pluginId: PLUGIN,
    pageId: 'report',
    sessionId: 'empty-conversation',
  });
  const open = () =>
    page.goto(`${app.platform.desktopUrl}&link=${encodeURIComponent(`norvo://public-plugin-page?${query}`)}`);
  await open();
  await answerRequest(page.getByText('Deny', { exact: true }));
  await page.getByText('Access denied.').waitFor();

  await open();
  await answerRequest(page.getByTestId('public-page-approve'));
  const report = page.frameLocator('[data-testid="public-page"]');
  await report.getByText('The latest reply').waitFor();
  await report.locator('body').evaluate(() => location.reload());
  await page.getByText('lost its access').waitFor();
});

test("the user's own entry opens a page that can call the app, or a website that needs confirmation", async () => {
  const { page, conversation, field } = await openEmptyConversation(app);
  await field.fill('add my own entries');
  await field.press('Enter');
  await conversation.getByTestId('composer-user-strip').getByText('Moon').click();
  const moon = page.frameLocator('[data-testid="user-page"]');
  await moon.getByText('opened from composer-above').waitFor();
  await moon.locator('body').evaluate(() => location.assign('https://example.com/'));
  await page.getByText('tried to open another address').click();
  await moon.getByText('opened from composer-above').waitFor();
  await clickInFrame(moon.getByRole('button'));
  await page.getByTestId('user-page').waitFor({ state: 'detached' });

  await page.goto(`${app.platform.url}/settings`);
  await page.getByTestId('nav-user-garden-weather').click();
  await page.getByTestId('url-confirm').waitFor();
});
