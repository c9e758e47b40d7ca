import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, PHONE_BROWSER, signIn, startTestApp, type TestApp } from './support/app';
import { openChat, send } from './support/chatList';
import { shown } from './support/page';
import { clickInSidebar } from './support/sidebar';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

test('both headers lead to the details, and a phone in landscape has no header', async () => {
  const page = await app.open(PHONE);
  await signIn(page, app.platform.account);
  const shown = (testId: string) => page.getByTestId(testId).filter({ visible: true });
  await shown('glass-header-profile').click();
  await page.waitForURL('**/details**');
  await page.goBack();

  await page.goto(`${app.platform.url}/?session=long-conversation`);
  await shown('header-progress').click();
  await page.waitForURL('**/session/long-conversation/details?section=progress**');
  await page.goBack();
  await shown('chat-header-title').getByText('2,000 records').waitFor();

  await page.setViewportSize({ width: 844, height: 390 });
  await shown('chat-header-title').waitFor({ state: 'detached' });
  await shown('open-drawer').click();
  await page.getByTestId('push-drawer').waitFor();
});

test('a tab of the browser pane shows only the conversation, and has its name', async () => {
  const page = await app.open(DESKTOP);
  await signIn(page, app.platform.account);
  await page.getByTestId('chat-list').waitFor();
  await page.goto(`${app.platform.url}/pane/session/long-conversation`);
  await page.getByTestId('pane-close').waitFor();
  await expect.poll(() => page.title()).toBe('2,000 records');
  const frame = page.getByTestId('sidebar').or(page.getByTestId('chat-header-title'));
  expect(await frame.filter({ visible: true }).count()).toBe(0);
});

test('a reloaded tab shows the thread that was open in it, and stored messages can be read while the computer is off', async () => {
  const page = await app.open(DESKTOP);
  await signIn(page, app.platform.account);
  const conversation = (id: string) => page.getByTestId(`conversation-${id}`).filter({ visible: true });
  for (const [persona, id] of [
    ['welcome', 'short-conversation'],
    ['clover-main', 'clover-rain'],
  ] as const) {
    await clickInSidebar(page, persona);
    await clickInSidebar(page, id);
    await conversation(id).getByTestId('chat-list').waitFor();
    await page.reload();
    await conversation(id).locator('[data-anchor-key]').first().waitFor();
    // The device stores the messages once the page is idle.
    await page.waitForTimeout(1500);
    // The details of another conversation open beside that conversation.
    await page.goto(`${app.platform.url}/session/${persona}/details`);
    await conversation(persona).waitFor();
  }

  await clickInSidebar(page, 'welcome');
  await conversation('welcome').waitFor();
  await app.platform.faults.cause({ machineOffline: true });
  await page.getByTestId('home-offline').waitFor();
  await conversation('welcome').getByTestId('chat-composer').fill('Is anyone there?');
  await page.keyboard.press('Enter');
  await conversation('welcome').getByText('Offline. Reconnect to send.').waitFor();
  await clickInSidebar(page, 'clover-main');
  await clickInSidebar(page, 'clover-rain');
  await conversation('clover-rain').getByText('The gauge does not answer.').waitFor();
  await send(page, 'Try the other gauge');
  await conversation('clover-rain')
    .getByTestId('queued-messages-panel')
    .getByText('Try the other gauge')
    .waitFor();
  await app.platform.faults.cause({ machineOffline: false });
});

test.each([
  ['on a desktop goes on writing', DESKTOP, 'chat-composer'],
  ['on a phone sees no keyboard', PHONE_BROWSER, undefined],
])(
  'who answers by a press %s, and Tab leads into a conversation with older messages',
  async (_, window, testId) => {
    const page = await openChat(app, 'short-conversation', window);
    const focused = () => page.evaluate(() => (document.activeElement as HTMLElement).dataset.testid);
    await send(page, 'run echo once');
    const refuse = shown(page, 'permission-refuse');
    await refuse.waitFor();
    // A press that comes sooner may have been meant for something else.
    await page.waitForTimeout(1000);
    await refuse.click();
    await refuse.waitFor({ state: 'detached' });
    expect(await focused()).toBe(testId);

    await page.keyboard.press('Shift');
    const older = await shown(page, 'chat-load-older').elementHandle();
    await older?.focus();
    // Near the top, older messages load by themselves, and a note takes the place of the control.
    await older?.waitForElementState('hidden');
    await expect.poll(focused).toBe('chat-load-older');
  },
);
