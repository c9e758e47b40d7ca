/** With two computers, details, questions and requests belong to one of them. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { visit } from './support/addresses';
import { startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { answerDialog, shown } from './support/page';
import { clickInSidebar } from './support/sidebar';

const LAPTOP = 'travel-laptop';

let app: TestApp;
let laptop: Awaited<ReturnType<TestApp['platform']['switchLaptop']>>;
beforeAll(async () => {
  app = await startTestApp({ withLaptop: true });
  laptop = await app.platform.switchLaptop(true);
});
afterAll(() => app?.close());

test('details belong to the computer from whose list they were opened, and are those of no other while it is off', async () => {
  const page = await openHome(app);
  await page.getByTestId('open-scheduled-tasks').click();
  const task = shown(page, 'screen-scheduled-tasks').getByText('Garden report');
  await task.waitFor();
  await app.platform.faults.cause({ machineOffline: true });
  await shown(page, 'machine-selector').getByText('offline').waitFor();
  await task.click();
  const details = shown(page, 'scheduled-task-page');
  await details.waitFor();

  // An older link names no computer.
  for (const path of [page.url(), `${app.platform.url}/skills?pluginDetail=mail-accounts`]) {
    await page.goto(path);
    // The sidebar's list has failed, too.
    await shown(page, 'load-error').nth(1).waitFor();
    expect(await page.getByText(LAPTOP).count()).toBe(0);
  }
  await app.platform.faults.cause({ machineOffline: false });
  await shown(page, 'plugin-detail-mail-accounts').waitFor();
  await page.goBack();
  await details.waitFor();
});

test('a question names the computer on which the answer changes something', async () => {
  const page = await openHome(app);
  await visit(page, `/settings/mcp?machineId=${laptop.id}`);
  await shown(page, 'mcp-delete-weather').click();
  await page.getByRole('dialog').getByText(`Computer: ${LAPTOP}`).waitFor();
  await answerDialog(page, 'Cancel');
});

test("what the other computer's agent asks for is marked and announced, and opens on that computer", async () => {
  const page = await openHome(app);
  const ask = (text: string) =>
    laptop.call({ scope: 'laptop-welcome', method: 'queue-message', params: { id: text, text } });
  const selector = shown(page, 'machine-selector');
  await ask('buy something');
  await selector.and(page.getByLabel(/vm.*1 /)).waitFor();
  await selector.click();
  await shown(page, `machine-${laptop.id}`).getByRole('img').waitFor();
  await page.keyboard.press('Escape');

  const abort = () => laptop.call({ scope: 'laptop-welcome', method: 'abort', params: {} });
  await abort();
  await clickInSidebar(page, 'clover-main');
  await ask('a PIN, please');
  const notice = page.getByTestId('secret-prompt-notice');
  await notice.getByText(`Computer: ${LAPTOP}`).waitFor();
  await notice.getByText('Enter').click();
  await selector.getByText(LAPTOP).waitFor();
  await page.getByTestId('conversation-laptop-welcome').waitFor();

  await page.waitForURL(`${app.platform.url}/`);
  for (const before of ['clover-main', 'welcome']) {
    await page.goBack();
    await shown(page, `conversation-${before}`).waitFor();
  }
  await abort();
  await notice.waitFor({ state: 'detached' });
  await ask('another PIN, please');
  await notice.waitFor();
});
