/** From the sign-up to an agent's first answer: a new account has no computer yet. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, send } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ isOfficialCloud: true, buildSettings: { NORVO_HOSTED_MACHINES: 'on' } });
});
afterAll(() => app?.close());

async function signUp(window: Parameters<TestApp['open']>[0], email: string) {
  const page = await app.open(window);
  await page.getByTestId('login-primary-button').filter({ visible: true }).click();
  await page.locator('#email').fill(email);
  await page.locator('#password').fill('long enough');
  await page.locator('button[value=sign-up]').click();
  await page.getByTestId('no-machine-onboarding').waitFor();
  return page;
}

test('a computer of one’s own is connected by its link, from any page that needs one', async () => {
  const page = await signUp(PHONE, 'ada@example.org');
  const computer = await page.context().newPage();
  await computer.goto(`${app.platform.url}/computer`);
  const link = await computer.locator('#link').inputValue();

  // The home, hidden beneath these pages, has the same button.
  const connect = page.getByTestId('connect-computer').filter({ visible: true });
  for (const path of ['/calls/clover', '/wobba/clover']) {
    await page.goto(app.platform.url + path);
    await connect.waitFor();
  }
  // The catalogues show without a computer, too.
  await page.goto(`${app.platform.url}/inbox`);
  await page.getByTestId('connectors-available').waitFor();
  await page.goto(`${app.platform.url}/skills`);
  await page
    .getByTestId(/^plugin-row-/)
    .first()
    .waitFor();
  await page.goto(`${app.platform.url}/settings/profiles`);
  await page.getByTestId('profiles-no-machine').waitFor();
  await page.goto(app.platform.url);
  await connect.click();
  await page.getByRole('dialog').getByRole('textbox').fill(link);
  await page.getByRole('button', { name: 'Add device' }).click();
  await page.getByText('Confirmed').waitFor();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await connect.waitFor({ state: 'detached' });

  await page.goto(app.platform.url);
  await send(page, 'hello');
  await chatList(page).getByText('Hello! I am only a stand-in').waitFor();
});

test('a machine is rented only once, even if the answer to the purchase is lost', async () => {
  const page = await signUp(DESKTOP, 'grace@example.org');
  expect(await page.getByText('Add a computer for your agent').count()).toBe(1);
  await page.getByRole('button', { name: 'Buy a hosted machine' }).click();
  await page.getByText('✓ Available').waitFor();
  await page.getByTestId('hosted-accept').click();
  await page.getByTestId('hosted-submit').click();
  await page.route('**/v1/hosted-machines', async (route) => {
    if (route.request().method() !== 'POST') return route.fallback();
    await route.fetch();
    await route.abort();
  });
  await page.getByRole('button', { name: 'Confirm payment' }).click();
  await page.getByText('Charged ¥9.00. Remaining balance: ¥203.50.').waitFor();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await page.getByText('Running', { exact: true }).waitFor();

  await page.goto(app.platform.url);
  await send(page, 'hello');
  await chatList(page).getByText('Hello! I am only a stand-in').waitFor();
});
