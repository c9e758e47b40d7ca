/*
 * Drives the memory and activity sections of a conversation's details in a real page, against one
 * app that the tests share. They first send a message, so that there is something to find, and
 * then go to the section by its address. Failures are planted just before the step that should
 * meet them, and the same step is then tried again. Planted answers belong to the shared app and
 * not to a page, so what one test leaves in force can reach the next one.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PHONE, startTestApp, type TestApp } from './support/app';
import { openChat, send } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('a person finds what their agent remembers, adds to it and decides on its suggestions', async () => {
  const page = await openChat(app, 'welcome', PHONE);
  // Plants a failure for the next call to the plugin. It is spent by one answer: after each use
  // below, the second attempt succeeds with nothing cleared in between.
  const plugin = (error: string) => app.platform.faults.cause({ answer: { to: 'plugin-rpc', error } });
  await send(page, 'remember that the gate squeaks');
  // The agent's confirmation comes before the page is left, so the details opened next already
  // have the new entry.
  await page.getByText('I have noted that').waitFor();
  await page.goto(`${app.platform.url}/session/welcome/details?section=memory`);
  const topics = page.getByTestId('memory-topic');
  await page.getByTestId('activity-entry').first().getByText('the gate squeaks').waitFor();
  await topics.first().getByText('What you asked to remember').waitFor();

  // A failure is reported where it happened, and the next attempt works.
  const shownBefore = await topics.count();
  await plugin('Not now');
  await page.getByTestId('memory-more').click();
  await page.getByText('Could not load more. Try again').click();
  // The count is compared with the one taken before the failure. If 20 topics were shown, 25 must
  // be there now: the failed attempt has added nothing and the second one has added its page once.
  await expect.poll(() => topics.count()).toBe(shownBefore + 5);
  expect(await page.getByTestId('memory-more').count()).toBe(0);

  const proposal = page.getByTestId('memory-proposal');
  await plugin('Not now');
  await page.getByTestId('proposal-accept').click();
  await proposal.getByText('Could not save your answer').waitFor();
  await page.getByTestId('proposal-accept').click();
  // The suggestion has to survive the refused answer, as the same button is pressed twice, and
  // goes away after the accepted one.
  await proposal.waitFor({ state: 'detached' });

  const search = page.getByTestId('memory-search');
  await search.fill('nowhere');
  await page.getByText('No page mentions “nowhere”.').waitFor();
  await search.fill('ladder');
  await page.getByTestId('memory-hit').click();
  const sheet = page.getByTestId('topic-detail');
  await sheet.getByText('any day after five').waitFor();
  await sheet.getByTestId('detail-sheet-close').click();
  await sheet.waitFor({ state: 'detached' });
  // Closing the topic leads back to the search as it was, with the word still in its field.
  expect(await search.inputValue()).toBe('ladder');
});

test('where a machine keeps no tasks, the activity of a persona leads into its threads', async () => {
  const body = { daemon_version: '1', capabilities: ['wobba.v1', 'transcript-view-sync.v2'] };
  // Planted before the page opens, because the page learns from this answer what the machine can
  // do. The high count covers further greetings, such as those after a reconnection.
  await app.platform.faults.cause({ answer: { to: '__rpc.hello', times: 1000, body } });
  const page = await openChat(app, 'clover-main');
  await send(page, 'dispatch handover');
  await page.getByText('Plan the spring beds').first().waitFor();
  await page.goto(`${app.platform.url}/session/clover-main/details?section=activity`);
  await page.getByTestId('activity-live').getByText('Take over: Plan the spring beds').waitFor();

  await page.getByTestId('activity-entry').filter({ hasText: 'Last night’s dream failed' }).click();
  const detail = page.getByTestId('activity-detail');
  await detail.getByText('will be part of the next dream').waitFor();
  // count() doesn't wait, so the absence means something only after the text above has shown that
  // the detail is there.
  expect(await detail.getByTestId('activity-open-thread').count()).toBe(0);
  // A click aims at the middle by default, where the detail can lie over the backdrop. The corner
  // is free.
  await page.getByTestId('detail-item-backdrop').click({ position: { x: 5, y: 5 } });
  await detail.waitFor({ state: 'detached' });
  // Once the detail has closed, the focus must be back on an entry of the list, so that keyboard
  // users keep their place.
  await page.locator('[data-testid=activity-entry]:focus').waitFor();

  await page.getByTestId('activity-live').click();
  await detail.getByTestId('activity-step').waitFor();
  await detail.getByTestId('activity-open-thread').click();
  await detail.waitFor({ state: 'detached' });
  await page.getByText('Sign in to the seed shop').filter({ visible: true }).first().waitFor();
});
