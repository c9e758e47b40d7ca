/** The account's page and the user's friends, reached by clicking. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PHONE, signIn, startTestApp, type TestApp } from './support/app';
import { answerDialog, answerRequest, shown } from './support/page';
import { openAccount } from './support/sidebar';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app.close());

// The test starts with an open request from Robin to Sam. Sam accepts it and Robin ends the
// friendship, and each step is checked in the other's window too, without a reload.
test('two people become friends, each in a window of their own, and part again', async () => {
  const [page, robins] = await Promise.all([app.open(), app.open(PHONE)]);
  await Promise.all([
    signIn(page, app.platform.account),
    signIn(robins, { ...app.platform.account, email: 'robin@norvo.example' }),
  ]);
  await openAccount(page);
  // The number on the row is the one request that waits for an answer.
  await shown(page, 'settings-account-friends').getByText('1', { exact: true }).waitFor();
  await shown(page, 'settings-account-friends').click();
  await shown(page, 'screen-friends').getByText('Robin Field').click();

  await openAccount(robins);
  await shown(robins, 'settings-account-friends').click();
  await shown(robins, 'screen-friends').getByText('Sam Rivers').click();
  // Robin sees the same request from the other side, as one that can be taken back.
  await shown(robins, 'user-remove').getByText('Cancel friend request').waitFor();

  // The same button accepts a request here and offers to send a new one after the friendship has
  // ended.
  await shown(page, 'user-add').click();
  await shown(page, 'screen-user').getByText('Friends', { exact: true }).waitFor();
  // Robin's window has to follow Sam's click by itself.
  await shown(robins, 'screen-user').getByText('Friends', { exact: true }).waitFor();
  await shown(robins, 'user-remove').click();
  await answerDialog(robins, 'Remove');
  await shown(page, 'user-add').getByText('Send friend request').waitFor();
  await page.goBack();
  // The list below the profile must have dropped Robin as well, although it was opened while the
  // request was still waiting.
  await shown(page, 'screen-friends').getByText('Robin Field').waitFor({ state: 'detached' });

  await page.getByRole('button', { name: 'Add friend' }).click();
  await page.getByTestId('friends-search-input').fill('nobody');
  await page.getByTestId('friends-search-none').waitFor();
  await page.getByTestId('friends-search-input').fill('ada');
  // The button that opened the search has the same name. A click on a locator with several matches
  // would fail, so the last one is chosen.
  await page.getByRole('button', { name: 'Add friend' }).last().click();
  await page
    .getByTestId(/^user-result-/)
    .getByText('Friends')
    .waitFor();

  // A search result from before the end of the friendship can be befriended again.
  const found = shown(page, 'screen-friends-search');
  await page.getByTestId('friends-search-input').fill('noor');
  await found.getByText('Noor Vale').click();
  // Ends the friendship on the profile, above the search, whose result still dates from before.
  await shown(page, 'user-remove').click();
  await answerDialog(page, 'Remove');
  await shown(page, 'user-add').waitFor();
  await page.goBack();
  await found.getByRole('button', { name: 'Add friend' }).click();
  await found.getByText('Requested').waitFor();
});

test('sign-in methods are changed, but the last one stays', async () => {
  const page = await app.open();
  const account = { email: 'grace@example.org', password: 'a first password' };
  const { url } = app.platform;
  // The account and its three services are made through the server's interface, so the test clicks
  // only through what it is about: changing and removing them.
  const made = await page.request.post(`${url}/v1/auth/register`, { data: account });
  const headers = { Authorization: `Bearer ${(await made.json()).accessToken}` };
  for (const service of ['apple', 'github', 'openai']) {
    await page.request.post(`${url}/v1/connect/${service}/register`, { headers });
  }
  await signIn(page, account);
  await openAccount(page);

  // The dialog asks for the current password and then for the new one, each in a step of its own
  // with the same field and button. The loop answers both.
  const changePassword = async (current: string, next: string) => {
    await shown(page, 'settings-account-password').click();
    for (const text of [current, next]) {
      await page.getByRole('dialog').locator('input').fill(text);
      await answerDialog(page, 'OK');
    }
  };
  // The wrong password is reported only after both steps, and the next attempt has to start again
  // from the row.
  await changePassword('not this one', 'a second password');
  await page.getByText('The current password is wrong.').waitFor();
  await answerDialog(page, 'OK');
  await changePassword(account.password, 'a second password');
  await page.getByText('You can now sign in with your email and password.').waitFor();
  await answerDialog(page, 'OK');

  // Each row must disappear before the next one is clicked. Afterwards, the password is the only
  // way left to sign in.
  for (const row of ['apple', 'github', 'service-openai']) {
    await shown(page, `settings-account-${row}`).click();
    await answerDialog(page, 'Disconnect');
    await shown(page, `settings-account-${row}`).waitFor({ state: 'detached' });
  }
  // The listener has to exist before the click, or the new window could open unnoticed and the
  // wait would run out of time.
  const opened = page.context().waitForEvent('page');
  await shown(page, 'settings-account-wechat').click();
  await (await opened).getByRole('button').click();
  await shown(page, 'settings-account-wechat').getByText('Sam on WeChat').waitFor();

  // Passes on the server's real answer with one field changed, so that the account seems to have
  // no password. WeChat, connected just before, then counts as the last method.
  await page.route('**/v1/account/profile', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ json: { ...(await response.json()), hasPassword: false } });
  });
  // The page learns of the changed profile only by loading it again.
  await page.reload();
  await shown(page, 'settings-account-password').getByText('Set email & password').waitFor();
  // The same click that disconnected the other services now leads to a refusal.
  await shown(page, 'settings-account-wechat').click();
  await page.getByText('This is your only way to sign in.').waitFor();
  await answerDialog(page, 'OK');

  await shown(page, 'settings-account-delete').click();
  // Deleting takes two confirmations, and the sign-in form shows that the user has been signed
  // out.
  await answerDialog(page, 'Delete Account');
  await answerRequest(page.getByRole('button', { name: 'Delete Permanently' }));
  await page.getByTestId('browser-oauth-entry').waitFor();
  const login = await page.request.post(`${app.platform.url}/v1/auth/login`, { data: account });
  expect(login.status()).toBe(401);
});
