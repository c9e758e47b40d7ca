/** The settings on a phone, from their home. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { answerDialog } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

async function openSettings(): Promise<Page> {
  const page = await openHome(app, PHONE);
  await page.getByTestId('open-drawer').click();
  await page.getByTestId('open-settings').click();
  await page.getByTestId('settings-machines').waitFor();
  return page;
}

test('every row opens its page, and going back leads to the home again', async () => {
  const page = await openSettings();
  const home = page.getByTestId('screen-settings-home');
  const back = page.getByTestId(/^(nav-header|page-top-bar)-back$/).filter({ visible: true });
  const rows = await page.locator('[data-testid^="settings-row-"]').all();
  expect(rows.length).toBeGreaterThan(4);
  for (const row of [page.getByTestId('settings-profile'), page.getByTestId('settings-machine'), ...rows]) {
    await row.click();
    await expect.poll(() => new URL(page.url()).pathname).not.toBe('/settings');
    await expect.poll(() => home.isVisible()).toBe(false);
    await back.click();
    await home.waitFor();
  }
});

test('a machine is renamed in the list, and shows its host name again without one', async () => {
  const page = await openSettings();
  const machine = page.getByTestId('settings-machine');
  const rename = async (name: string) => {
    await page.getByTestId('settings-machine-rename').click();
    await page.getByRole('dialog').getByRole('textbox').fill(name);
    await page.getByRole('button', { name: 'Rename', exact: true }).click();
  };
  await rename('Shed computer');
  await machine.getByText('Shed computer').waitFor();
  await rename(' ');
  await machine.getByText('Shed computer').waitFor({ state: 'detached' });
});

test('a device is paired by the code that it shows, and unpaired', async () => {
  const page = await openHome(app, DESKTOP);
  const device = await page.context().newPage();
  await device.goto(`${app.platform.url}/companion`);
  const code = await device.getByRole('heading').innerText();

  await page.goto(`${app.platform.url}/settings/companion-devices`);
  const approve = page.getByTestId('companion-pair');
  await page.getByTestId('companion-code').fill('12345');
  expect(await approve.isDisabled()).toBe(true);
  await page.getByTestId('companion-code').fill(code);
  await approve.click();
  await page.getByText('“Brooch” is connected').waitFor();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await device.getByRole('heading', { name: 'Paired' }).waitFor();

  await page.getByTestId('companion-unpair').click();
  await answerDialog(page, 'Unpair');
  await page.getByText('No paired devices yet').waitFor();
  await device.getByText('Enter this code in the app').waitFor();
});
