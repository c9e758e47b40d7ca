import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, signIn, startTestApp, type TestApp } from './support/app';
import { openHome, send } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterEach(() => app.platform.faults.clear());
afterAll(() => app?.close());

test('a phone warns of a full disk, asks the agent for help, and reports when it loses the server', async () => {
  await app.platform.faults.cause({ machineCondition: { disk: 'urgent' } });
  const page = await app.open(PHONE);
  await signIn(page, app.platform.account);

  const disk = page.getByTestId('disk-pressure-banner');
  await disk.getByRole('button', { name: 'Let AI help me clean up' }).click();
  await page.getByRole('dialog', { name: 'Cleanup request sent to Wobba' }).getByText('OK').click();
  await page.getByText('please help me clean up: "Home" has only 7.5 GB left').first().waitFor();
  await disk.getByRole('button', { name: 'Later' }).click();
  await disk.waitFor({ state: 'detached' });

  const connection = page.getByTestId('connection-banner');
  await page.context().setOffline(true);
  await app.platform.faults.cause({ drop: 'network' });
  await connection.waitFor();
  await page.getByTestId('open-drawer').click({ trial: true });
  // The code of the tab can't load. The notice that says so leaves the card free.
  await page.getByTestId('tab-ideas').click();
  const notice = await page.getByText('Connection lost', { exact: true }).boundingBox();
  const { y = 0, height = 0 } = (await connection.boundingBox()) ?? {};
  expect(notice?.y).toBeGreaterThan(y + height);
  // Above the keyboard of a phone on its side, the card leaves the composer free.
  await page.getByTestId('tab-home').click();
  await page.setViewportSize({ width: 740, height: 170 });
  await shown(page, 'chat-composer').click();
  await page.context().setOffline(false);
  await connection.waitFor({ state: 'detached' });
});

test("a permission that comes under the phone's drawer is announced in the conversation that one chooses there", async () => {
  const page = await openHome(app, PHONE);
  await page.getByTestId('open-drawer').click();
  const params = { id: 'under-drawer', text: 'run git tag' };
  await app.platform.machine.call({ scope: 'welcome', method: 'queue-message', params });
  await page.getByTestId('sidebar-row-welcome').getByRole('img', { name: 'Waiting' }).waitFor();
  await page.getByTestId('sidebar-row-clover-main').click();
  await page.getByText('Your permission is needed').filter({ visible: true }).waitFor();
});

test("a permission is announced on another tab of the phone, though the home's drawer is open beneath it", async () => {
  const page = await openHome(app, PHONE);
  await page.getByTestId('open-drawer').click();
  await page.getByTestId('tab-ideas').click();
  const params = { id: 'behind-tab', text: 'run git log' };
  await app.platform.machine.call({ scope: 'clover-beans', method: 'queue-message', params });
  await page.getByText('Your permission is needed').filter({ visible: true }).waitFor();
});

test("a press whose code can't be loaded says so, and works once it can", async () => {
  const page = await openHome(app, { ...DESKTOP, hasTouch: true });
  await send(page, 'hello');
  const fork = shown(page, 'agent-message-fork').last();
  await fork.waitFor();
  await page.waitForLoadState('networkidle');
  await page.route('**/_expo/*.js', (route) => route.abort());
  await fork.click();
  await page.getByText('Connection lost').first().waitFor();
  await page.unrouteAll();
  await fork.click();
  await page.getByText('before the branch').first().waitFor();

  const phone = await openHome(app, PHONE);
  await phone.waitForLoadState('networkidle');
  await phone.route('**/_expo/**/*.js', (route) => route.abort());
  await phone.getByTestId('tab-ideas').click();
  await phone.getByText('Connection lost').first().waitFor();
  await phone.unrouteAll();
  await shown(phone, 'screen-ideas').waitFor();
});

test('a foreign daemon is replaced at the second try', async () => {
  await app.platform.faults.cause({
    desktop: { foreignDaemon: {} },
    answer: { to: 'norvo_restart_foreign_daemon', error: 'not permitted' },
  });
  const page = await app.open(undefined, '/desktop');
  const banner = page.getByTestId('foreign-daemon-banner');

  await banner.getByRole('button').click();
  await banner.getByText('Could not restart the background service: not permitted').waitFor();
  await banner.getByRole('button').click();
  await banner.waitFor({ state: 'detached' });
});

test('an update that was not applied is tried again, and its dialog never covers the emergency stop', async () => {
  const lastApplyFailure = { expectedVersion: '1.1.0', actualVersion: '1.0.0', reason: 'locked', atMs: 1 };
  await app.platform.faults.cause({
    desktop: { update: { lastApplyFailure } },
    machineCondition: { drivers: [{ label: 'Taxes' }] },
  });
  const page = await app.open(undefined, '/desktop');
  const dialog = page.getByRole('dialog');
  await dialog.getByText('Reason: locked').waitFor();

  const claim = page.getByTestId('desktop-claim-banner');
  await claim.getByRole('button', { name: 'Stop' }).click();
  await claim.getByText('Stopped: agents may not control the desktop').waitFor();

  await dialog.getByRole('button', { name: 'Retry' }).click();
  await Promise.all([page.waitForEvent('load'), dialog.getByRole('button', { name: 'Restart now' }).click()]);
  expect(app.platform.faults.standing.desktop.update).toBeNull();
});
