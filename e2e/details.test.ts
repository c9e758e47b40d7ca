import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { openChat, send } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

test('the conversation stays usable beside its details', async () => {
  const page = await openChat(app, 'long-conversation', { viewport: { width: 1440, height: 900 } });
  const details = page.getByTestId('conversation-details');
  const tab = (name: string) => details.getByRole('tab', { name });
  const showsTab = (name: string) => expect.poll(() => tab(name).getAttribute('aria-selected')).toBe('true');
  const progress = page.getByTestId('header-progress').filter({ visible: true });

  await progress.click();
  await showsTab('Progress');
  await tab('Overview').click();
  await details.getByTestId('conversation-overview').waitFor();

  // The conversation takes clicks and keys, and its header controls the open panel.
  await send(page, 'Beside the details');
  await page.getByTestId('conversation-long-conversation').getByText('Beside the details').first().waitFor();
  await progress.click();
  await showsTab('Progress');
  expect(await details.count()).toBe(1);

  await tab('Overview').click();
  for (const width of [700, 1440]) {
    await page.setViewportSize({ width, height: 900 });
    await page.getByTestId('sidebar').waitFor({ state: width > 1000 ? 'visible' : 'detached' });
    await showsTab('Overview');
  }

  await page.reload();
  await details.waitFor();
  await page.getByTestId('conversation-long-conversation').getByText('Beside the details').first().waitFor();
  await page.goBack();
  await details.waitFor({ state: 'detached' });
  await page.getByTestId('conversation-long-conversation').filter({ visible: true }).waitFor();
});

test('the focus moves into a panel and the page over it, and returns when they close', async () => {
  const page = await openChat(app, 'long-conversation', DESKTOP);
  const details = page.getByTestId('conversation-details');
  await send(page, 'buy the seeds');
  await page.getByText('Waiting for your answer').first().waitFor();
  await page.getByTestId('header-progress').filter({ visible: true }).press('Enter');
  const task = details.getByRole('button', { name: 'Order the seeds' });
  await task.press('Enter');
  await page.getByTestId('task-panel-detail').waitFor();
  // The focus can't enter the panel beneath the page.
  expect(await details.evaluate((panel) => panel.matches('[inert]'))).toBe(true);
  await page.keyboard.press('Escape');
  await page.getByTestId('task-panel-detail').waitFor({ state: 'detached' });
  await expect.poll(() => task.evaluate((row) => row.matches(':focus'))).toBe(true);

  await details.focus();
  await page.keyboard.press('Tab');
  await expect.poll(() => page.getByTestId('detail-close').evaluate((it) => it.matches(':focus'))).toBe(true);
  await page.keyboard.press('Escape');
  await details.waitFor({ state: 'detached' });
  await page.locator('[data-testid=header-progress]:focus').waitFor();
});

test('on a phone the details are a page, from which every way leads back to the conversation', async () => {
  const page = await openChat(app, 'long-conversation', PHONE);
  const details = page.getByTestId('conversation-details');
  const conversation = page.getByTestId('conversation-long-conversation').filter({ visible: true });
  await page.getByTestId('header-progress').filter({ visible: true }).click();
  await details.waitFor();
  await page.goBack();
  await conversation.waitFor();

  await page.goto(`${app.platform.url}/session/long-conversation/details?section=overview`);
  await details.getByTestId('conversation-overview').waitFor();
  await details.getByTestId('detail-close').click();
  await conversation.waitFor();
});
