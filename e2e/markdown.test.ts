/** The links and files in an answer, in a browser and in the desktop host. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { chatList, openChat, send } from './support/chatList';

let app: TestApp;

beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app.close());

const answerOn = (page: Page) => chatList(page).getByTestId('agent-bubble').last();

async function showMarkdown(page: Page): Promise<void> {
  await send(page, 'markdown, fast');
  await answerOn(page).getByText('That was the end of the page.').waitFor();
}

test('a web link opens a new window, a malicious one does nothing, and a paragraph is copied as it reads', async () => {
  const page = await openChat(app, 'long-conversation', {
    ...DESKTOP,
    permissions: ['clipboard-read', 'clipboard-write'],
  });
  await page.context().route('https://example.com/**', (route) => route.fulfill({ body: 'A page' }));
  await showMarkdown(page);
  const answer = answerOn(page);
  const [opened] = await Promise.all([
    page.context().waitForEvent('page'),
    answer.getByRole('link', { name: 'pages' }).click(),
  ]);
  await opened.waitForURL('https://example.com/');
  expect(await opened.evaluate(() => window.opener)).toBeNull();
  await opened.close();

  await answer.getByText('A quotation stands').click({ clickCount: 3 });
  await page.keyboard.press('ControlOrMeta+c');
  const copied = () => page.evaluate(async () => (await navigator.clipboard.readText()).trim());
  await expect.poll(copied).toBe('A quotation stands a little aside.');

  await answer.getByTestId('local-file-card').click();
  await page.getByTestId('file-preview-page').getByText('README.md').first().waitFor();
  await page.goBack();

  await send(page, '[press me](javascript:document.title="owned") and [me](java&#10;script:alert`1`)');
  const hostile = chatList(page).getByTestId('user-bubble').last();
  await hostile.getByText('press me').click();
  expect(await hostile.getByRole('link').count()).toBe(0);
  expect(await page.title()).not.toBe('owned');
});

test('in the desktop host a link has a menu, which knows mail from pages', async () => {
  const page = await app.open(DESKTOP, '/desktop');
  await chatList(page).waitFor();
  await showMarkdown(page);
  const menuOf = async (name: string) => {
    await answerOn(page).getByRole('link', { name }).click({ button: 'right' });
    const menu = page.locator('#system-menu');
    const entries = await menu.innerText();
    await page.keyboard.press('Escape');
    await menu.waitFor({ state: 'detached' });
    return entries.split('\n');
  };
  expect(await menuOf('pages')).toEqual([
    'Open link',
    'Open in external browser',
    'Copy link address',
    'Copy link text',
  ]);
  expect(await menuOf('mailbox')).toEqual(['Write email', 'Copy email address']);
});
