import { generateKeyPairSync } from 'node:crypto';
import type { Page, Request } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { visit } from './support/addresses';
import { DESKTOP, PHONE, signIn, startTestApp, type TestApp } from './support/app';
import { send } from './support/chatList';
import { answerDialog, shown } from './support/page';

let app: TestApp;
/** A private server, which publishes signed defaults. */
let own: TestApp;
const keys = generateKeyPairSync('ed25519');

beforeAll(async () => {
  own = await startTestApp({ clientConfigKey: keys.privateKey });
});
afterAll(() => own?.close());

// The desktop host stores one sign-in for all its windows.
beforeEach(async () => {
  app = await startTestApp();
  return app.close;
});

const entry = (page: Page) => page.getByTestId('browser-oauth-entry');
const signedIn = (page: Page) => page.getByTestId('chat-composer').first().waitFor();

/** The desktop app opens the server's page in the system's browser, which is another tab here. */
async function openBrowser(page: Page, button = 'login-primary-button'): Promise<Page> {
  const [tab] = await Promise.all([page.context().waitForEvent('page'), page.getByTestId(button).click()]);
  await tab.locator('#email').waitFor();
  return tab;
}

async function saveServer(page: Page, url: string): Promise<void> {
  await page.getByTestId('server-custom-url-input').fill(url);
  await page.getByTestId('server-save-custom-button').click();
}

test("a web page signs in on the server's page and comes back to where it was", async () => {
  const page = await app.open(PHONE, '/terminal?a2V5');
  await signIn(page, app.platform.account);
  await page.getByTestId('screen-terminal').getByText('a2V5...').waitFor();
});

test('a page that only consists of the sign-in gives way to the home after it', async () => {
  const page = await app.open(PHONE, '/restore');
  await signIn(page, app.platform.account);
  await signedIn(page);
  await page.goto(`${app.platform.url}/login`);
  await signedIn(page);
});

test('neither a refusal nor a valid code for another attempt signs anybody in', async () => {
  const page = await app.open();
  await page.getByTestId('login-google-button').click();
  await page.getByRole('button', { name: 'Deny access' }).click();
  await page.getByText('The sign-in was denied').waitFor();
  await page.getByTestId('oauth-callback-again').click();

  await page.getByTestId('login-primary-button').click();
  await page.locator('[name=state]').evaluate((field: HTMLInputElement) => {
    field.value = 'forged';
  });
  await page.locator('#email').fill(app.platform.account.email);
  await page.locator('#password').fill(app.platform.account.password);
  await page.keyboard.press('Enter');
  await page.getByText('The security check of the sign-in failed').waitFor();

  await page.reload();
  await page.getByText('no longer belongs to this browser tab').waitFor();
  await page.getByTestId('oauth-callback-again').click();
  await entry(page).waitFor();
});

test("a session of the site's landing pages signs in automatically, but not after a sign-out", async () => {
  const { url, account } = app.platform;
  const landing = await fetch(`${url}/v1/auth/login`, { method: 'POST', body: JSON.stringify(account) });
  const { refreshToken, accessToken } = await landing.json();
  const page = await app.open(DESKTOP, '/terms');
  await page.context().addCookies([
    { name: 'norvo_landing_token', value: accessToken, url },
    { name: 'norvo_landing_refresh', value: refreshToken, url },
  ]);
  await page.goto(url);
  await signedIn(page);

  await page.goto(`${url}/settings/account`);
  await page.getByTestId('settings-account-logout').click();
  await Promise.all([page.waitForEvent('load'), answerDialog(page, 'Logout')]);
  await page.goto(url);
  await entry(page).waitFor();
});

test('an expired sign-in shows nothing of its account, whose unsent words go only when the user says so', async () => {
  const { url, account, faults } = app.platform;
  const neighbour = { email: 'neighbour@norvo.example', password: 'over the fence' };
  const register = { method: 'POST', body: JSON.stringify(neighbour) };
  await fetch(`${url}/v1/auth/register`, register);
  const landing = await fetch(`${url}/v1/auth/login`, register).then((answer) => answer.json());
  const page = await app.open(DESKTOP);
  await signIn(page, account);
  await send(page, 'read the rain gauge');
  await shown(page, 'secret-prompt-notice').waitFor();
  await shown(page, 'chat-composer').fill('a long letter');
  await shown(page, 'new-wobba').click();
  await shown(page, 'new-wobba-name').waitFor();

  // The site's landing pages know somebody else.
  await page.context().addCookies([{ name: 'norvo_landing_refresh', value: landing.refreshToken, url }]);
  const endsSignIn = (request: Request) => !request.postData()?.includes(landing.refreshToken);
  await page.route('**/v1/auth/refresh', (route) =>
    endsSignIn(route.request())
      ? route.fulfill({ status: 401, json: { error: 'refresh_token_revoked' } })
      : route.continue(),
  );
  await faults.cause({ expireTokens: true, drop: 'network' });
  await entry(page).waitFor();
  await expect.poll(() => page.title()).toBe('Sign in · NorvoHost');
  expect(await page.getByRole('dialog').or(shown(page, 'secret-prompt-notice')).count()).toBe(0);
  await page.unroute('**/v1/auth/refresh');

  await page.getByTestId('login-primary-button').click();
  await page.locator('#email').fill(neighbour.email);
  await page.locator('#password').fill(neighbour.password);
  await page.keyboard.press('Enter');
  await page.getByRole('dialog').getByText('1 message').waitFor();
  await answerDialog(page, 'Cancel');
  await entry(page).waitFor();
  await signIn(page, account);
  await expect.poll(() => shown(page, 'chat-composer').inputValue()).toBe('a long letter');
});

test('an open picture and a running call end with the sign-in', async () => {
  const page = await app.open(DESKTOP);
  await signIn(page, app.platform.account);
  await signedIn(page);
  await page.goto(`${app.platform.url}/dev/controls`);
  await page.getByTestId('practice-rooms').click();
  await visit(page, '/');
  await page.getByRole('button', { name: 'Voice call' }).click();
  await page.getByTestId('live-call-minimize').click();
  await send(page, 'make an album');
  await shown(page, 'tool-image-strip').getByTestId('chat-image').first().click();
  const over = page.getByTestId('image-preview').or(page.getByTestId('live-call-bubble'));
  await expect.poll(() => over.count()).toBe(2);

  await page.route('**/v1/auth/refresh', (route) => route.fulfill({ status: 401 }));
  await app.platform.faults.cause({ expireTokens: true, drop: 'network' });
  await entry(page).waitFor();
  await expect.poll(() => over.count()).toBe(0);
});

test('the desktop waits for the browser: it can give up, refuses a forged return, explains a lost connection and signs in', async () => {
  const page = await app.open(DESKTOP, '/desktop');
  await page.goto(`${app.platform.url}/login`);
  const dismissAlert = () => page.getByRole('button', { name: 'OK' }).click();

  await (await openBrowser(page, 'login-google-button')).close();
  await page.getByTestId('login-cancel-button').click();

  const tab = await openBrowser(page);
  expect(await page.getByRole('alert').count()).toBe(0);
  await tab.goto(`${new URL(tab.url()).searchParams.get('redirect_uri')}?code=stolen&state=forged`);
  await tab.close();
  await dismissAlert();
  await page.getByTestId('login-error').getByText('The security check').waitFor();

  await page.route('**/v1/oauth/token', (route) => route.abort(), { times: 1 });
  const again = await openBrowser(page);
  await again.locator('#email').fill(app.platform.account.email);
  await again.locator('#password').fill(app.platform.account.password);
  await again.keyboard.press('Enter');
  await dismissAlert();
  await page.getByTestId('login-network-diagnostic-retry').waitFor();

  await signIn(page, app.platform.account);
  expect(new URL(page.url()).pathname).not.toBe('/login');
});

test('another server is checked and confirmed, and the next sign-in goes there', async () => {
  const page = await app.open(DESKTOP, '/desktop');
  await page.goto(`${app.platform.url}/login`);
  await page.getByTestId('login-custom-server-entry').click();

  await own.platform.faults.cause({ answer: { to: '/', body: 'It works!', times: 1 } });
  await saveServer(page, own.platform.url);
  await page.getByText('Not a valid server').waitFor();

  await saveServer(page, `${own.platform.url}//`);
  await answerDialog(page, 'Continue');
  await page.waitForURL((url) => url.pathname !== '/server');

  await page.goto(`${app.platform.url}/login`);
  expect(new URL((await openBrowser(page)).url()).origin).toBe(own.platform.url);
  await page.bringToFront();

  // A change of region ends the current attempt, and the screen stays.
  await page.context().route(/norvo\.example/, (route) => route.abort());
  await page.getByTestId('login-region-hint').getByText('custom server').waitFor();
  await page.getByTestId('login-region-global').click();
  await page.getByTestId('login-region-hint').getByText('email, Google or Apple').waitFor();
  expect(await page.getByTestId('login-primary-button').isEnabled()).toBe(true);

  // A code gives way to one of the region that is chosen beside it, here one that can't be reached.
  await page.getByTestId('login-qr-entry').click();
  await page.getByTestId('login-region-cn').click();
  await page.getByTestId('login-region-hint').getByText('WeChat').waitFor();
  await page.getByTestId('qr-login-network-diagnostic').waitFor();
});

test('a private deployment accepts only a server whose defaults are signed with the key of its build', async () => {
  const page = await app.open(DESKTOP, '/desktop', { edition: 'tulv' });
  const bakeKey = async ({ publicKey }: typeof keys) => {
    const key = publicKey.export({ type: 'spki', format: 'der' }).subarray(-32).toString('base64');
    await page.getByTestId('server-custom-form').waitFor();
    await page.evaluate(`process.env.NORVO_CLIENT_CONFIG_PUBLIC_KEY = '${key}'`);
  };
  await page.getByTestId('header-server-config-button').click();

  await bakeKey(generateKeyPairSync('ed25519'));
  await saveServer(page, own.platform.url);
  await page.getByText('Client configuration signature is invalid').waitFor();

  await bakeKey(keys);
  await saveServer(page, own.platform.url);
  await page.getByRole('button', { name: 'Continue' }).click();
  await page.locator(`[data-testid=login-server-url-input][value="${own.platform.url}"]`).waitFor();
});
