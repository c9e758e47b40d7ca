/** The rail beside a conversation on the desktop. */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { chatList, send } from './support/chatList';
import { drawingsDuring, watchDrawings } from './support/drawings';
import { answerRequest } from './support/page';
import { clickInSidebar } from './support/sidebar';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

test("the rail shows what the agent does and has created, links to it, and doesn't render while text streams in", async () => {
  const page = await app.open({ viewport: { width: 1440, height: 900 } }, '/desktop');
  await watchDrawings(page);
  await page.reload();
  const rail = page.getByTestId('region-rightpanel').filter({ visible: true });
  const answer = chatList(page);
  const abort = page.getByTestId('chat-abort').filter({ visible: true });

  // A persona's rail names the current step without its command.
  await send(page, 'run sleep 60');
  const step = rail.getByTestId('session-rail-step');
  await rail.getByTestId('session-rail-pending-count').getByText('1').waitFor();
  await step.waitFor({ state: 'detached' });
  await answerRequest(page.getByRole('button', { name: 'Yes', exact: true }));
  await step.getByText('Running a command…').waitFor();
  await step.getByText('1 command').waitFor();
  // Sooner, the click would count as the second of a double click on "Send".
  await page.waitForTimeout(600);
  await abort.click();
  await step.waitFor({ state: 'detached' });

  await clickInSidebar(page, 'empty-conversation');
  await rail.getByText('Idle').waitFor();

  await send(page, 'make some files');
  await answer.getByText('All is ready for the spring.').waitFor();
  await rail.getByText('Output').click();
  await rail.getByText('Plan.md').click();
  await page.getByTestId('file-preview-page').getByText('Sow the beans in May.').waitFor();
  await page.goBack();

  await send(page, 'run sleep 60');
  await rail.getByText('sleep 60').waitFor();
  await rail.getByText(/^Terminal running · [1-9]\d?s$/).waitFor();
  await abort.click();
  await rail.getByText('Idle').waitFor();

  await send(page, 'essay 4000');
  await answer.getByText(/^2\./).waitFor();
  const drawn = await drawingsDuring(page, () => answer.getByText(/^5\./).waitFor());
  expect(drawn.ofLiveRow).toBeGreaterThan(0);
  expect(drawn.ofRail).toBe(0);
  await answer.getByText('That is the end of the essay.').waitFor();

  await rail.getByTestId('session-context-rail-close').click();
  await rail.waitFor({ state: 'detached' });
  await send(page, 'dispatch hello');
  await clickInSidebar(page, 'clover-main');
  await rail.getByText('Nothing is waiting for you').waitFor();
  await clickInSidebar(page, 'clover-watering');
  await answer.getByText('36 litres').waitFor();
  // The rail shows again with another conversation, and with this one when it is opened again.
  await clickInSidebar(page, 'welcome');
  await clickInSidebar(page, 'empty-conversation');
  await rail.getByTestId('rail-thread-history').click();
  await rail.getByText('Plan the spring beds').click();
  await answer.getByText('I am only a stand-in').waitFor();
});
