/**
 * Finding things in a conversation's history: an old message, the files that an agent has created, and a tool call with
 * all details.
 */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { fillConversation } from './soak/conversations';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, distanceFromTail, listAtRest, openChat, openHome, send } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

/** In the conversation of 2,000 records, only the 24th contains this sentence. */
const OLD_SENTENCE = 'a third of the time. Nothing else changed. You may';

/** The message may be longer than the screen, so its beginning must be visible. */
async function untilInView(page: Page, found: Locator): Promise<void> {
  await found.waitFor();
  await expect
    .poll(async () => {
      const [box, list] = [await found.boundingBox(), await chatList(page).boundingBox()];
      return !!box && !!list && box.y > list.y && box.y < list.y + list.height;
    })
    .toBe(true);
}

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
  const isInHistory = page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const push = history.pushState;
        history.pushState = (...entry) => {
          push.apply(history, entry);
          resolve();
        };
      }),
  );
  await result.getByTestId('search-hit').click();

  const found = chatList(page).getByText(OLD_SENTENCE);
  await untilInView(page, found);
  await expect
    .poll(() => found.evaluate((text) => text.closest('article') === document.activeElement))
    .toBe(true);
  await isInHistory;
  await page.goBack();
  const hit = result.getByTestId('search-hit');
  await expect.poll(() => hit.evaluate((element) => element === document.activeElement)).toBe(true);
});

test('a connector is mounted from the header, and unmounted again', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/session/empty-conversation`);
  const button = page.getByTestId('header-sources').filter({ visible: true });
  const rows = page.getByTestId('source-row');
  // Rarely used icons are fetched when they are first shown.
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
  await page.getByRole('dialog').getByText('Could not unmount').waitFor();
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
  const found = page.getByTestId('tool-full-view').getByText('todo.md');
  await found.waitFor();
  await page.goBack();
  await card.waitFor();

  // The loaded window only moves on with somebody who follows the end.
  await chatList(page).hover();
  await page.mouse.wheel(0, 5000);
  await expect.poll(() => distanceFromTail(page)).toBeLessThan(2);
  await card.getByTestId('tool-full-view-open').dispatchEvent('click');
  await found.waitFor();
  // So many messages that the call is no longer part of it.
  await fillConversation(app.platform.machine, 'welcome');
  await page.getByTestId('chat-list').getByText('earlier 75').waitFor({ state: 'attached' });
  await found.waitFor();
});

test.each([
  ['phone', PHONE],
  ['desktop', DESKTOP],
])(
  'an old call of a tool opens on its own page, and going back leads to the same line on a %s',
  async (_, window) => {
    const page = await openChat(app, 'long-conversation', window);
    for (let pages = 0; pages < 4; pages++) {
      await listAtRest(page);
      await chatList(page).getByTestId('chat-load-older').dispatchEvent('click');
    }
    await listAtRest(page);
    await chatList(page).getByTestId('tool-step-trail').filter({ hasText: 'Completed' }).nth(1).click();
    const card = chatList(page).getByTestId('tool-view').first();
    const open = card.getByTestId('tool-full-view-open');
    await card.waitFor();
    // A failed call is expanded from the start.
    if (!(await open.isVisible())) await card.getByTestId('tool-header').click();
    await listAtRest(page);
    const place = await open.boundingBox();
    const row = await card
      .locator('xpath=ancestor::*[@data-anchor-key]')
      .first()
      .getAttribute('data-anchor-key');
    await open.click();
    const fullView = page.getByTestId('tool-full-view');
    await fullView.waitFor();
    const address = page.url();
    await page.goBack();
    await open.waitFor();
    expect(await open.boundingBox()).toEqual(place);

    await page.goto(address);
    await fullView.waitFor();
    await shown(page, 'nav-header-back').click();
    await untilInView(page, chatList(page).locator(`[data-anchor-key="${row}"]`));
  },
);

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
  const search = page.getByTestId('product-search');
  await search.fill('spring 2');
  // Enter has nothing to submit here, and leaves the user in the field.
  await page.keyboard.press('Enter');
  await products.nth(1).waitFor();
  await page.keyboard.type('1');
  await products.nth(1).waitFor({ state: 'detached' });
  await products.getByText('Bed 21.md').waitFor();
  await products.click();
  await page.getByText('# Bed 21').waitFor();
});
