/** From the sign-up to an agent's first answer: a new account has no computer yet. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, send } from './support/chatList';
import { answerDialog, answerRequest, shown } from './support/page';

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
  const field = page.getByRole('dialog').getByRole('textbox');
  await field.fill('pellu://termin');
  await page.getByRole('button', { name: 'Add device' }).click();
  await answerDialog(page, 'OK');
  expect(await field.inputValue()).toBe('pellu://termin');
  await field.fill(link);
  await page.getByRole('button', { name: 'Add device' }).click();
  await page.getByText('Confirmed').waitFor();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await connect.waitFor({ state: 'detached' });

  await page.goto(app.platform.url);
  await send(page, 'hello');
  await chatList(page).getByText('Hello! I am only a stand-in').waitFor();

  // A second one, from the settings of the phone. Until it is there, the page says that it is on its way.
  await computer.reload();
  await page.goto(`${app.platform.url}/settings`);
  await shown(page, 'settings-home-connect').click();
  await field.fill(await computer.locator('#link').inputValue());
  await computer.route('**/v1/connected-computers', async (route) => {
    await page.getByTestId('computer-arrival').getByText('Connecting to the computer').waitFor();
    await route.continue();
  });
  await page.getByRole('button', { name: 'Add device' }).click();
  await answerDialog(page, 'OK');
  await shown(page, 'settings-machines').getByText('home-computer-2').waitFor();
  await page.getByTestId('computer-arrival').waitFor({ state: 'detached' });
});

test('the first password is kept in a new vault, and used by a command', async () => {
  const page = await signUp(DESKTOP, 'lin@example.org');
  const computer = await page.context().newPage();
  await computer.goto(`${app.platform.url}/computer`);
  await page.getByTestId('connect-computer').click();
  await page
    .getByRole('dialog')
    .getByRole('textbox')
    .fill(await computer.locator('#link').inputValue());
  await page.getByRole('button', { name: 'Add device' }).click();
  await answerDialog(page, 'OK');
  await chatList(page).waitFor();

  await page.goto(`${app.platform.url}/settings/secrets`);
  await shown(page, 'secrets-create').click();
  await shown(page, 'secure-input-pair').click();
  await computer.locator('#code').fill(await shown(page, 'secure-input-pair-code').innerText());
  await computer.getByRole('button', { name: 'Approve' }).click();
  await shown(page, 'secure-input-pair-accept').click();
  // The dialog puts the focus there once it is open.
  await page.locator('[data-testid=secure-input-value]:focus').fill('rain on the roof');
  await shown(page, 'secure-input-confirmation').fill('rain on the roof');
  await shown(page, 'secure-input-submit').click();

  await shown(page, 'secrets-add').click();
  await page.getByRole('dialog').getByRole('textbox').fill('shed');
  await answerDialog(page, 'Next');
  await answerDialog(page, 'Skip');
  await shown(page, 'secure-input-value').fill('slugs & snails');
  await shown(page, 'secure-input-submit').click();
  await shown(page, 'secret-row-shed').getByText('never used', { exact: false }).waitFor();

  await page.goto(app.platform.url);
  await send(page, 'run echo secret://vault/shed');
  await answerRequest(shown(page, 'permission-allow'));
  await chatList(page).getByText('Done. The output is above.').waitFor();
  await page.goto(`${app.platform.url}/settings/secrets`);
  await shown(page, 'secret-row-shed').getByText('today', { exact: false }).last().waitFor();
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
