/** The page of a machine, opened from a conversation on it. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, signIn, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('a computer that is too old for the app shows that it needs an update, and a button for it', async () => {
  const body = { daemon_version: '0.1', capabilities: [] };
  await app.platform.faults.cause({ answer: { to: '__rpc.hello', times: 1000, body } });
  const page = await app.open();
  await signIn(page, app.platform.account);
  const card = page.getByTestId('no-machine-onboarding');
  await card.getByText('needs an update').waitFor();
  expect(await card.count()).toBe(1);
  await page.getByTestId('update-machine').click();
  await page.getByText('Upgrade to the new version').waitFor();

  await page.goBack();
  await app.platform.faults.clear();
  await card.getByRole('button', { name: 'Updated? Refresh' }).click();
  await page.getByTestId('chat-composer').waitFor();
});

test('a machine is renamed and updated', async () => {
  const page = await openHome(app, DESKTOP);
  const machine = page.getByTestId('machine-detail');
  await page.goto(`${app.platform.url}/session/clover-beans/details?section=overview`);
  await page.getByTestId('overview-machine').click();
  await machine.waitFor();

  await page.getByTestId('machine-rename').click();
  await page.getByRole('dialog').getByRole('textbox').fill('Shed computer');
  await page.getByRole('button', { name: 'Rename', exact: true }).click();
  await page.getByText('The new name is saved.').waitFor();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await page.getByRole('heading', { name: 'Shed computer' }).waitFor();

  await page.getByTestId('machine-update-start').click();
  await page.getByRole('button', { name: 'Update', exact: true }).click();
  await page.getByTestId('machine-update-start').waitFor({ state: 'detached' });
  await page.getByTestId('machine-diagnostics-toggle').click();
  await machine.getByText('1.1.0', { exact: true }).waitFor();
  await page.getByTestId('machine-update-check').click();
  await page.getByText('You are already on the latest version.').waitFor();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
});

test('a conversation starts in a new folder of a machine, and a deleted machine leaves the account', async () => {
  const page = await openHome(app, DESKTOP);
  const machine = page.getByTestId('machine-detail');
  await page.goto(`${app.platform.url}/machine/${app.platform.machine.id}`);
  await page.getByTestId('machine-path').fill('~/no-such-folder');
  await page.getByTestId('machine-start-session').click();
  await page.getByRole('button', { name: 'Create', exact: true }).click();
  await machine.waitFor({ state: 'detached' });
  await page.getByTestId('chat-composer').filter({ visible: true }).waitFor();

  await page.goto(`${app.platform.url}/machine/${app.platform.machine.id}`);
  await page.getByTestId('machine-delete').click();
  await page.getByRole('button', { name: 'Delete machine' }).last().click();
  await machine.waitFor({ state: 'detached' });
  expect(new URL(page.url()).pathname).toBe('/');
});
