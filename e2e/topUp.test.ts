/** A payment on the account's page, in another tab, updates every view of the balance. */
import { afterAll, beforeAll, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ isOfficialCloud: true });
});
afterAll(() => app?.close());

test('the new balance shows everywhere once the user is back, and a payment counts only once', async () => {
  const page = await openHome(app, DESKTOP);
  const seesEverywhere = async (amount: string) => {
    // Headless windows never lose the focus, so the test dispatches the event.
    await page.evaluate(() => window.dispatchEvent(new Event('focus')));
    for (const view of ['settings-quota-balance', 'topup-balance']) {
      await shown(page, view).filter({ hasText: amount }).waitFor();
    }
  };
  await page.getByTestId('open-settings').click();
  await shown(page, 'settings-nav-profiles').click();
  await shown(page, 'model-source-add').click();
  await shown(page, 'model-source-add-managed').click();
  await shown(page, 'topup-unavailable').waitFor();
  await seesEverywhere('¥212.50');

  const [bank] = await Promise.all([
    page.context().waitForEvent('page'),
    shown(page, 'topup-cloud-account').click(),
  ]);
  await bank.getByRole('link', { name: 'Add ¥100', exact: true }).click();
  await bank.getByRole('button', { name: 'Cancel' }).click();
  await bank.getByText('Nothing was charged').waitFor();
  await seesEverywhere('¥212.50');

  await bank.goBack();
  await bank.getByRole('button', { name: 'Pay', exact: true }).click();
  await bank.getByText('¥100 are on your account').waitFor();
  await seesEverywhere('¥312.50');

  await bank.goBack();
  await bank.getByRole('button', { name: 'Pay', exact: true }).click();
  await bank.getByText('It counts once').waitFor();
  await bank.getByText('¥312.50').waitFor();
  await seesEverywhere('¥312.50');
});
