/** The account's machines, and the terminals that ask for access to it. */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { answerDialog, answerRequest, shown } from './support/page';
import { clickInSidebar } from './support/sidebar';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLaptop: true });
});
afterAll(() => app?.close());

test('a list that was opened for one machine names it, and follows the sidebar to another', async () => {
  const page = await openHome(app, DESKTOP);
  const { id } = await app.platform.switchLaptop(true);
  await page.getByTestId('open-settings').click();
  await page.getByTestId('settings-nav-machines').click();
  await shown(page, `settings-machine-row-${id}`).click();
  await shown(page, 'machine-settings-scheduled-tasks').click();
  const tasks = shown(page, 'screen-scheduled-tasks');
  await tasks.getByText('travel-laptop').waitFor();
  await tasks.getByText('Back up the pictures').waitFor();

  await page.getByTestId('machine-selector').click();
  await page.getByTestId(`machine-${id}`).click();
  await tasks.getByText('travel-laptop').waitFor({ state: 'detached' });
  await page.getByTestId('machine-selector').click();
  await page.getByTestId(`machine-${app.platform.machine.id}`).click();
  await tasks.getByText('Garden report').waitFor();
});

test('what was typed on a page stays when another computer is chosen', async () => {
  const page = await openHome(app, DESKTOP);
  const laptop = await app.platform.switchLaptop(true);
  const choose = async ({ id }: { id: string }) => {
    await page.getByTestId('machine-selector').click();
    await page.getByTestId(`machine-${id}`).click();
  };
  await page.goto(`${app.platform.url}/settings/scheduled-tasks`);
  await shown(page, 'scheduled-tasks-new').click();
  const prompt = shown(page, 'new-task-prompt');
  await prompt.fill('Count the beans');
  await choose(laptop);
  await shown(page, 'screen-scheduled-tasks').getByText('Back up the pictures').waitFor();
  expect(await prompt.inputValue()).toBe('Count the beans');

  await page.getByTestId('open-skills').click();
  await shown(page, 'ability-tab-agents').click();
  await shown(page, 'agent-address').fill('http://127.0.0.1:8090');
  await shown(page, 'agent-address').press('Enter');
  await shown(page, 'agent-task').fill('Will it freeze?');
  await choose(app.platform.machine);
  await shown(page, 'machine-selector').getByText('vm').waitFor();
  expect(await shown(page, 'agent-task').inputValue()).toBe('Will it freeze?');
});

test('Back returns to the thread that was open before another computer was chosen', async () => {
  const page = await openHome(app, DESKTOP);
  const { id } = await app.platform.switchLaptop(true);
  const conversation = (sessionId: string) => shown(page, `conversation-${sessionId}`);
  for (const sessionId of ['clover-main', 'clover-beans']) {
    await clickInSidebar(page, sessionId);
    await conversation(sessionId).waitFor();
  }
  await page.getByTestId('machine-selector').click();
  await page.getByTestId(`machine-${id}`).click();
  await conversation('laptop-welcome').waitFor();
  await page.goBack();
  await conversation('clover-beans').waitFor();
  await page.goForward();
  await conversation('laptop-welcome').waitFor();
});

test('a machine is renamed, opened and deleted from the list, and its screen opens with one press', async () => {
  const page = await openHome(app, DESKTOP);
  await page.getByTestId('open-settings').click();
  await page.getByTestId('settings-nav-machines').click();
  const laptop = await app.platform.switchLaptop(true);
  const row = shown(page, `settings-machine-row-${laptop.id}`);
  await row.getByText('online').waitFor();

  await shown(page, `machine-rename-${laptop.id}`).click();
  await page.getByRole('dialog').getByRole('textbox').fill('A machine for the train');
  await page.getByRole('button', { name: 'Rename', exact: true }).click();
  await row.getByText('A machine for the train').waitFor();
  await shown(page, 'machines-refresh').click();
  await row.waitFor();

  await shown(page, `machine-remote-control-${laptop.id}`).click();
  await page.waitForURL(`**/remote/${laptop.id}`);
  await page.goBack();
  await row.click();
  await shown(page, 'machine-detail').waitFor();
  await shown(page, 'settings-machine-detail-back').click();
  await row.click();
  await shown(page, 'machine-delete').click();
  await answerDialog(page, 'Delete machine');
  await shown(page, 'screen-settings-machines').waitFor();
  expect(await row.count()).toBe(0);
  expect(await shown(page, /^settings-machine-row-/).count()).toBe(1);
});

/** Runs in the page, since a busy machine may bring a click of the test's own too late. Returns whether it could click. */
function clickAccept(): boolean {
  const button = document.querySelector('[data-testid=terminal-accept]');
  if (!button) return false;
  const { x, y } = button.getBoundingClientRect();
  const target = document.elementFromPoint(x + 20, y + 20);
  // Until the app has started, something else lies above it.
  if (!target || !button.contains(target)) return false;
  const press = { bubbles: true, cancelable: true, detail: 1, clientX: x + 20, clientY: y + 20 };
  target.dispatchEvent(new PointerEvent('pointerdown', press));
  target.dispatchEvent(new PointerEvent('click', press));
  return true;
}

test('the link of a terminal lets it in once the user accepts, and stays after a failure', async () => {
  const [phone, computer] = await Promise.all([openHome(app, PHONE), app.open()]);
  const registered = computer.waitForRequest('**/v1/auth/account/request');
  await computer.getByTestId('login-qr-entry').click();
  const key = Buffer.from((await registered).postDataJSON().publicKey, 'base64').toString('base64url');

  await phone.goto(`${app.platform.url}/terminal`);
  await phone.getByTestId('terminal-invalid').waitFor();
  await phone.goto(`${app.platform.url}/terminal?${key}`, { waitUntil: 'commit' });
  // The second click of a double click on the link may land on the button as it appears.
  await phone.waitForFunction(clickAccept);
  await phone.getByText(`${key.slice(0, 12)}...`).waitFor();
  await phone.getByTestId('terminal-account').getByText(app.platform.account.email).waitFor();
  await phone.route('**/v1/auth/account/response', (route) => route.fulfill({ status: 400 }), { times: 1 });
  expect(await phone.getByRole('dialog').count()).toBe(0);
  await answerRequest(phone.getByTestId('terminal-accept'));
  await phone.getByRole('dialog').getByText('HTTP 400').waitFor();
  await answerDialog(phone, 'OK');
  await answerRequest(phone.getByTestId('terminal-accept'));
  await phone.getByTestId('screen-terminal').waitFor({ state: 'detached' });
  await computer.getByTestId('chat-composer').waitFor();
});

test('a press right after the window got the focus back lets no terminal in', async () => {
  const page = await openHome(app, PHONE);
  await page.goto(`${app.platform.url}/terminal?unknown-terminal`);
  const accept = page.getByTestId('terminal-accept');
  await accept.click({ trial: true });
  // By now the button takes a press.
  await page.waitForTimeout(600);
  const isSent = vi.fn();
  page.on('request', (request) => request.url().includes('/v1/auth/account/') && isSent());
  const returnAndClick = `window.dispatchEvent(new Event('focus'));
    new Promise(requestAnimationFrame).then(${clickAccept});`;
  expect(await page.evaluate(returnAndClick)).toBe(true);
  await page.waitForTimeout(600);
  expect(isSent).not.toHaveBeenCalled();
  await accept.click();
  await page.getByRole('dialog').waitFor();
  expect(isSent).toHaveBeenCalled();
});
