/** Renting and managing a machine. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ buildSettings: { NORVO_HOSTED_MACHINES: 'on' } });
});
afterAll(() => app?.close());

async function openSites() {
  const page = await openHome(app, DESKTOP);
  await page.goto(`${app.platform.url}/settings/hosted-machines`);
  await page.getByTestId('hosted-old-orchard').waitFor();
  const dialog = page.getByRole('dialog');
  const press = (name: string) => dialog.getByRole('button', { name, exact: true }).click();
  return { page, dialog, press };
}

test('a machine is rented from the balance', async () => {
  const { page, dialog, press } = await openSites();

  // A late suggestion must not replace what the user has typed.
  const suggestion = '/v1/hosted-machines/suggested-prefix';
  await app.platform.faults.cause({ answer: { to: suggestion, delayMs: 1500 } });
  const suggested = page.waitForResponse((response) => response.url().endsWith(suggestion));
  await page.getByTestId('hosted-new').click();
  const prefix = page.getByTestId('hosted-prefix');
  await prefix.fill(' My-Site ');
  await suggested;
  await page.getByText('✓ Available').waitFor();
  expect(await prefix.inputValue()).toBe('my-site');

  await page.getByTestId('hosted-plan-tree').click();
  await page.getByTestId('hosted-term-12').click();
  await page.getByText('Insufficient balance').waitFor();
  await page.getByText(/^Balance afterwards ¥-\d/).waitFor();
  await page.getByTestId('hosted-accept').click();
  expect(await page.getByTestId('hosted-submit').isDisabled()).toBe(true);
  await page.getByTestId('hosted-term-3').click();
  await page.getByTestId('hosted-submit').click();
  await dialog.getByText('my-site.sites.norvo.example').waitFor();
  await press('Confirm payment');
  await dialog.getByText('Charged ¥111.15.').waitFor();
  await press('OK');

  // Failed polls keep the list on screen and open no dialog.
  const site = page.getByTestId('hosted-my-site');
  await site.getByText('Provisioning', { exact: true }).waitFor();
  const failedPoll = page.waitForResponse((response) => response.status() === 503);
  await app.platform.faults.cause({ answer: { to: '/v1/hosted-machines', status: 503 } });
  await failedPoll;
  await site.getByText('Running', { exact: true }).waitFor();
  expect(await dialog.count()).toBe(0);
});

test('a suspended site is renewed, looked after and released', async () => {
  const { page, dialog, press } = await openSites();
  const site = page.getByTestId('hosted-old-orchard');
  const renew = site.getByTestId('hosted-renew-1');
  let letThrough = () => {};
  const held = new Promise<void>((resolve) => {
    letThrough = resolve;
  });
  await page.route('**/renew', async (route) => {
    await held;
    await route.continue();
  });
  await renew.click();
  await dialog.getByText('Total: ¥9.00').waitFor();
  await press('Confirm payment');
  // A payment under way can't be repeated on a new visit to the page, which also learns of its outcome.
  await page.getByTestId('rail-chats').click();
  await site.waitFor({ state: 'detached' });
  await page.evaluate(() => {
    history.pushState({}, '', '/settings/hosted-machines');
    dispatchEvent(new PopStateEvent('popstate', { state: {} }));
  });
  await renew.waitFor();
  expect(await renew.isDisabled()).toBe(true);
  letThrough();
  await dialog.getByText('Charged ¥9.00.').waitFor();
  await press('OK');
  await site.getByText('Running', { exact: true }).waitFor();

  await site.getByTestId('hosted-expand').click();
  await dialog.getByRole('textbox').fill('30');
  await press('Expand');
  await dialog.getByText('from 20 GiB to 30 GiB').waitFor();
  await dialog.getByText('¥5.00 will be charged').waitFor();
  await press('Confirm payment');
  await dialog.getByText('The disk now has 30 GiB.').waitFor();
  await press('OK');

  await page.getByTestId('hosted-open-old-orchard').click();
  await page.getByTestId('site-machine-name').getByText('site-old-orchard').waitFor();
  await page.getByTestId('site-probe').click();
  await page.getByTestId('site-result').getByText('caddy    running').waitFor();
  await page.getByTestId('site-back').click();

  await site.getByTestId('hosted-delete').click();
  await press('Delete');
  await dialog.getByText('The running instance has been released.').waitFor();
  await press('OK');
  await site.getByTestId('hosted-clear').click();
  await press('Clear');
  await site.waitFor({ state: 'detached' });
});
