/** The conversations in which sources of messages are mounted. */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { answerDialog, shown } from './support/page';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

test('a source is mounted on a persona, its message is counted and read there, and then it is unmounted', async () => {
  const page = await openHome(app);
  const press = (testId: string) => shown(page, testId).click();
  const answer = (button: string) => answerDialog(page, button);
  const rail = shown(page, 'rail-inbox');
  await rail.click();
  await press('connector-instance:work-email');
  const clover = shown(page, /^inbox-source-mount-wobba-/).filter({ hasText: 'Clover' });
  await clover.scrollIntoViewIfNeeded();
  await clover.click();
  await shown(page, 'inbox-source-session-work-email').getByText('Clover').waitFor();

  await page.goto(app.platform.url);
  await send(page, 'an incoming message from the garden chat');
  await chatList(page).getByText('has arrived in “Clover”').waitFor();
  await rail.getByLabel('1 unread').waitFor();

  await rail.click();
  await press('inbox-tab-rooms');
  await press('inbox-mount-chip-work-email');
  await answer('Disconnect');
  // The sheet offers to resume only once the machine's new state is loaded.
  await expect
    .poll(async () => {
      await press('inbox-mount-chip-work-email');
      const canResume = await page.getByRole('dialog').getByText('Resume receiving').isVisible();
      await answer(canResume ? 'Resume receiving' : 'Cancel');
      return canResume;
    })
    .toBe(true);

  await press('inbox-mount-open-garden-chat');
  await chatList(page).getByText('Ash asks for the ladder').waitFor();
  await rail.getByLabel('1 unread').waitFor({ state: 'detached' });

  await rail.click();
  await press('inbox-tab-rooms');
  await press('inbox-mount-unmount-garden-chat');
  await page.getByRole('dialog').getByText('• Work email').waitFor();
  await answer('Unmount all');
  await shown(page, 'inbox-rooms-empty').waitFor();
  await press('inbox-empty-connect-sources');
  // The agent is asked to mount it. By keyboard, too, one goes on in the message.
  const mount = shown(page, 'connector-action-instance:garden-chat');
  await mount.getByText('Mount').waitFor();
  await mount.press('Enter');
  await page.locator('[data-testid=chat-composer]:focus').waitFor();
});
