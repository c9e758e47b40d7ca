import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { signIn, startTestApp, type TestApp } from './support/app';
import { answerDialog } from './support/page';
import { openAccount } from './support/sidebar';

const BOB = { email: 'bob@example.org', password: 'long enough' };

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
  await fetch(`${app.platform.url}/v1/auth/register`, { method: 'POST', body: JSON.stringify(BOB) });
  return app.close;
});

const field = (page: Page) => page.getByTestId('chat-composer');
const signedOut = (page: Page) => page.getByTestId('browser-oauth-entry').waitFor();
const stored = (page: Page) => page.evaluate(() => JSON.stringify({ ...localStorage }));
const endAccessTokens = () => app.platform.faults.cause({ expireTokens: true, drop: 'network' });

async function openSignedIn(): Promise<Page> {
  const page = await app.open();
  await signIn(page, app.platform.account);
  await field(page).waitFor();
  return page;
}

async function openBeside(page: Page): Promise<Page> {
  const tab = await page.context().newPage();
  await tab.goto(app.platform.url);
  await field(tab).waitFor();
  return tab;
}

async function signOut(page: Page): Promise<void> {
  await openAccount(page);
  await page.getByTestId('settings-account-logout').click();
  await answerDialog(page, 'Logout');
  await signedOut(page);
}

async function expireSignIn(page: Page): Promise<void> {
  await page.route('**/v1/auth/refresh', (route) => route.fulfill({ status: 401 }));
  await endAccessTokens();
  await signedOut(page);
  await page.unroute('**/v1/auth/refresh');
}

test('a sign-out applies to every tab and removes all data, and the next sign-in applies to all tabs too', async () => {
  const first = await openSignedIn();
  const second = await openBeside(first);
  await field(second).pressSequentially('my secret');

  await signOut(first);
  await signedOut(second);
  await endAccessTokens();
  await first.reload();
  await signedOut(first);
  expect(await stored(first)).not.toMatch(new RegExp(`session-drafts|${app.platform.account.userId}`));

  await signIn(first, BOB);
  await second.getByTestId('browser-oauth-entry').waitFor({ state: 'detached' });
  await second.goto(`${app.platform.url}/settings/account`);
  await second.getByText(BOB.email).first().waitFor();
});

test('renewed tokens reload no tab, and a tab that reloads after its sign-in has expired keeps the draft', async () => {
  const first = await openSignedIn();
  const second = await openBeside(first);
  let loads = 0;
  for (const tab of [first, second]) tab.on('load', () => loads++);
  await endAccessTokens();
  for (const [index, tab] of [first, second].entries()) {
    await field(tab).fill(`hello ${index}`);
    await tab.getByTestId('chat-send').click();
    await first.getByTestId('chat-list').getByText(`hello ${index}`).first().waitFor();
    await second.getByTestId('chat-list').getByText(`hello ${index}`).first().waitFor();
  }
  expect(loads).toBe(0);

  // Without timers or renewals, only the other tab can notify this one, and only the reload saves the draft.
  await second.route('**/v1/auth/refresh', (route) => route.abort());
  await second.evaluate('void (setTimeout = () => 0)');
  await field(second).pressSequentially('not sent yet');
  expect(await stored(second)).not.toContain('not sent yet');
  await Promise.all([second.waitForEvent('load'), expireSignIn(first)]);
  await signedOut(second);

  await signIn(first, app.platform.account);
  await expect.poll(() => field(second).inputValue()).toBe('not sent yet');
});

test("a message that one tab sends while another starts doesn't appear in the other's composer", async () => {
  const first = await openSignedIn();
  const second = await openBeside(first);
  await field(first).fill('sent once');
  await expect.poll(() => field(second).inputValue()).toBe('sent once');

  // The second tab has no stored conversations, and its machine answers late.
  await second.evaluate(() => {
    for (const key of Object.keys(localStorage))
      if (/^(session-list|recent)/.test(key)) localStorage.removeItem(key);
  });
  await app.platform.faults.cause({ answer: { to: '*', delayMs: 3_000, times: 99 } });
  await second.reload();
  await second.getByTestId('icon-rail').waitFor();
  await field(first).press('Enter');
  await app.platform.faults.clear();
  await second.getByTestId('chat-list').getByText('sent once').first().waitFor();
  expect(await field(second).inputValue()).toBe('');
});

test('a theme that is chosen in one tab shows in all', async () => {
  const first = await openSignedIn();
  const second = await openBeside(first);
  await first.goto(`${app.platform.url}/settings/appearance`);
  for (const scheme of ['light', 'dark', '']) {
    await first.getByTestId('settings-appearance-mode').last().click();
    await expect.poll(() => second.evaluate('document.documentElement.className')).toBe(scheme);
  }
});

test('after an expired sign-in, the next account gets no drafts, even if no profile was ever stored', async () => {
  await app.platform.faults.cause({ answer: { to: '/v1/account/profile', body: {}, times: 100 } });
  const page = await openSignedIn();
  await field(page).fill('my secret');
  await expireSignIn(page);
  expect(await stored(page)).toContain('my secret');

  await Promise.all([signIn(page, BOB), answerDialog(page, 'Switch account')]);
  await page.getByTestId('icon-rail').waitFor();
  expect(await stored(page)).not.toContain('my secret');
});

test('signing out works when the storage is full', async () => {
  const page = await openSignedIn();
  await openAccount(page);
  await page.getByTestId('settings-account-logout').click();
  await page.evaluate(() => {
    let filler = '';
    for (let size = 1 << 23; size >= 1; size >>= 1) {
      try {
        localStorage.setItem('filler', filler + 'x'.repeat(size));
        filler += 'x'.repeat(size);
      } catch {
        // A text of half the size may still fit.
      }
    }
  });
  await answerDialog(page, 'Logout');
  await signedOut(page);
  expect(await page.evaluate(() => Object.keys(localStorage))).toContain('sign-out/signed-out');
});
