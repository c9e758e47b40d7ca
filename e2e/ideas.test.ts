/** The ideas of a persona: rejected with a swipe, postponed, and accepted into its conversation. */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const press = (page: Page, testId: string) => page.getByTestId(testId).click();

async function swipeLeft(page: Page, row: Locator): Promise<void> {
  const box = (await row.boundingBox()) ?? expect.fail('the row is not drawn');
  const y = box.y + box.height / 2;
  await page.mouse.move(box.x + 250, y);
  await page.mouse.down();
  await page.mouse.move(box.x + 100, y, { steps: 5 });
  await page.mouse.up();
}

test('on a phone a swipe reveals what can be decided at once', async () => {
  const page = await openHome(app, PHONE);
  await press(page, 'tab-ideas');
  const idea = page.getByTestId('idea-first-morning-report');
  await idea.waitFor();
  await swipeLeft(page, idea);
  await page.getByTestId('idea-quick-rejected').click();
  await page.getByText('No ideas yet').waitFor();
  await press(page, 'ideas-handled');
  await idea.getByText('No thanks').waitFor();
});

test('on a phone the ideas are those of the persona that was open last', async () => {
  const page = await openHome(app, PHONE);
  await press(page, 'open-drawer');
  await press(page, 'sidebar-row-clover-main');
  await page.getByTestId('conversation-clover-main').getByTestId('chat-list').waitFor();
  await press(page, 'tab-ideas');
  await page.getByTestId('idea-clover-frost-watch').waitFor();
});

test('an accepted idea is inserted into the composer of its persona', async () => {
  const page = await openHome(app, DESKTOP);
  await press(page, 'sidebar-row-clover-main');
  const conversation = page.getByTestId('conversation-clover-main');
  await conversation.getByTestId('chat-list').waitFor();
  await press(page, 'open-ideas');
  await press(page, 'idea-clover-frost-watch');
  await press(page, 'idea-deferred');
  await page.getByTestId('idea-status').getByText('Maybe later').waitFor();

  await app.platform.faults.cause({ answer: { to: 'idea-decide', error: 'The disk is full' } });
  await press(page, 'idea-accepted');
  await page.getByText('Could not sync the ideas').waitFor();
  await press(page, 'idea-accepted');
  await expect
    .poll(() => conversation.getByTestId('chat-composer').inputValue())
    .toBe('Cover the tomatoes before the first frost\n\nRemind me to look for the fleece.');
});

test('an accepted idea reaches the composer also when the user leaves while it is saved', async () => {
  const page = await openHome(app, DESKTOP);
  const composer = page.getByTestId('conversation-clover-main').getByTestId('chat-composer');
  await press(page, 'sidebar-row-clover-main');
  await composer.waitFor();
  await composer.fill('');
  await press(page, 'open-ideas');
  await press(page, 'idea-clover-rain-barrel');
  await app.platform.faults.cause({ answer: { to: 'idea-decide', delayMs: 1500 } });
  await press(page, 'idea-accepted');
  await press(page, 'sidebar-row-clover-main');
  await expect.poll(() => composer.inputValue()).toContain('Make a plan for a barrel behind the shed.');
});
