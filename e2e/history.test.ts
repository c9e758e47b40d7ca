/** What a person finds again: an old message, the files that an agent made, and a call of a tool in full. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

/** In the conversation of 2,000 records it stands once, in the 24th. */
const OLD_SENTENCE = 'a third of the time. Nothing else changed. You may';

test.each([
  ['phone', PHONE],
  ['desktop', DESKTOP],
] as const)('a search for an old sentence lands on its message on a %s', async (kind, window) => {
  const page = await openHome(app, window);
  const shown = (testId: string) => page.getByTestId(testId).filter({ visible: true });
  await shown(kind === 'phone' ? 'open-drawer' : 'sidebar-more').click();
  await shown('open-session-search').click();

  await shown('session-search-field').fill(OLD_SENTENCE.toUpperCase());
  const result = page.getByTestId('search-result').filter({ hasText: /^2,000 records/ });
  await result.getByTestId('search-hit').click();

  const found = chatList(page).getByText(OLD_SENTENCE);
  await found.waitFor();
  // The message may be longer than the screen: it is found when it begins there.
  await expect
    .poll(async () => {
      const [box, list] = [await found.boundingBox(), await chatList(page).boundingBox()];
      return !!box && !!list && box.y > list.y && box.y < list.y + list.height;
    })
    .toBe(true);
});

test('a connector is mounted from the header, and taken off again', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/session/empty-conversation`);
  const button = page.getByTestId('header-sources').filter({ visible: true });
  const rows = page.getByTestId('source-row');
  // Rarer shapes are fetched when they are first shown.
  await button.locator('path').first().waitFor({ state: 'attached' });
  const outlined = await button.innerHTML();
  await button.click();
  await rows.filter({ hasText: 'Work email' }).click();
  await page.getByText('Mount', { exact: true }).click();
  await expect.poll(() => button.innerHTML()).not.toBe(outlined);

  await button.click();
  await rows.filter({ hasText: 'Unmount from this conversation' }).click();
  await app.platform.faults.cause({ machineOffline: true });
  await page.getByText('Unmount', { exact: true }).click();
  await page.getByRole('dialog').getByText('still arrive in this conversation').waitFor();
  await page.keyboard.press('Escape');
  await button.click();
  await page.getByTestId('mount-source').click();
  await page.getByTestId('session-sources').getByText("Can't reach that computer").waitFor();
  await page.keyboard.press('Escape');

  await app.platform.faults.clear();
  await button.click();
  await rows.filter({ hasText: 'Unmount from this conversation' }).click();
  await page.getByText('Unmount', { exact: true }).click();
  await expect.poll(() => button.innerHTML()).toBe(outlined);
});

test('a call of a tool opens on a page of its own', async () => {
  const page = await openHome(app);
  await send(page, 'search beans');
  await chatList(page).getByTestId('tool-step-trail').click();
  const card = chatList(page).getByTestId('tool-view').filter({ hasText: 'Search Files' });
  await card.getByTestId('tool-header').click();
  await card.getByTestId('tool-full-view-open').click();
  await page.getByTestId('tool-full-view').getByText('todo.md').waitFor();
  await page.goBack();
  await card.waitFor();
});

test('the files that an agent made are listed with the newest page first, and searched', async () => {
  const page = await openHome(app);
  await send(page, 'make 21 files');
  await chatList(page).getByText('All is ready for the spring.').waitFor();
  await page.goto(`${app.platform.url}/session/welcome/details?section=products`);
  const products = page.getByTestId('product').filter({ visible: true });
  await page.getByText('1 / 2').waitFor();
  expect(await products.count()).toBe(20);
  await page.getByText('Next', { exact: true }).click();
  await expect.poll(() => products.count()).toBe(1);
  await page.getByTestId('product-search').fill('spring 21');
  await products.getByText('Bed 21.md').waitFor();
  await products.click();
  await page.getByText('# Bed 21').waitFor();
});
