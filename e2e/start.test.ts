/*
 * Checks how the app starts: from the command line, with scripts that don't load, inside a desktop
 * host, and while its computer or the server can't be reached. The tests share one app with its
 * platform, so what a test changes there can reach the tests after it, while each opens a page of
 * its own. Most of them break something before the page loads, wait for what the page then shows,
 * repair it, and wait for the usual screen. The first one also runs the platform as a separate
 * process.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { PHONE, signIn, startTestApp, type TestApp, WEB_FOLDER } from './support/app';
import { openHome, send } from './support/chatList';
import { shown } from './support/page';
import { openAccount } from './support/sidebar';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
// `app` is still unset when the start itself failed, and the clean-up shouldn't add a second error
// to that.
afterAll(() => app?.close());

test("`npm start` prints the app's address and how to sign in", async () => {
  const folder = await mkdtemp(join(tmpdir(), 'norvo-start-'));
  const options = ['--web', WEB_FOLDER, '--port', '0', '--folder', folder];
  // Runs the TypeScript source with the same Node as the tests. The path is relative, so the tests
  // must run from the folder that contains `local-platform`.
  const platform = spawn(process.execPath, ['--import', 'tsx', 'local-platform/main.ts', ...options]);
  // Listens from the beginning, because an `exit` that came before the listener would leave the
  // clean-up waiting forever.
  const ended = once(platform, 'exit');
  onTestFinished(async () => {
    // The process may still use the folder, so it must have ended before the folder is removed.
    // This also runs when the test fails.
    platform.kill();
    await ended;
    await rm(folder, { recursive: true, force: true, maxRetries: 10 });
  });
  let printed = '';
  for (const output of [platform.stdout, platform.stderr]) {
    output.on('data', (text) => {
      printed += text;
    });
  }
  // `after` reads the output once and doesn't wait, so the lines it needs must be there when this
  // text appears.
  await expect.poll(() => printed).toContain('To switch the second');
  // Finds a whole line by its label: "Sign in with:  sam" gives "sam". A value with a space in it
  // doesn't match, and gives an empty string.
  const after = (label: string) => printed.match(new RegExp(`^${label}: +(\\S+)$`, 'm'))?.[1] ?? '';

  const page = await app.open();
  await page.goto(after('The app'));
  await signIn(page, { email: after('Sign in with'), password: after('and the password') });
  await page.getByTestId('chat-composer').waitFor();
});

test('a failed start is reported and can be retried', async () => {
  // Local storage belongs to an origin, so a page must be open there before the theme can be saved
  // for the start that follows.
  const page = await app.open(undefined, '/faults');
  await page.route('**/entry-*.js', (route) => route.abort());
  await page.evaluate(() => localStorage.setItem('default/local-settings', 's{"themePreference":"dark"}'));
  await page.goto(app.platform.url);
  const again = page.getByRole('button', { name: 'Try again' });
  await again.waitFor();
  expect(await page.locator('#startup-reason').textContent()).toContain('entry-');
  // The user's own choice, on a light system.
  await expect(
    page.locator('#startup').evaluate((view) => getComputedStyle(view).backgroundColor),
  ).resolves.toBe('rgb(17, 17, 19)');

  // Must come before the press, or the second try would fail like the first.
  await page.unroute('**/entry-*.js');
  await again.click();
  await page.getByTestId('browser-oauth-entry').waitFor();
});

test("a page that can't be loaded says so, and can be retried", async () => {
  const page = await app.open();
  await signIn(page, app.platform.account);
  await page.getByTestId('chat-composer').waitFor();
  // Scripts that are still loading would be aborted too. From here on, only those that the next
  // screen asks for fail.
  await page.waitForLoadState('networkidle');

  await page.route('**/*.js', (route) => route.abort());
  await page.getByTestId('open-ideas').click();
  await page.getByTestId('load-error').waitFor();
  // Only the screen is replaced by the error; the rest of the app stays usable.
  await page.getByTestId('sidebar').waitFor();

  await page.unroute('**/*.js');
  await page.getByTestId('load-error').getByRole('button').first().click();
  await page.getByTestId('screen-ideas').waitFor();
});

test('inside the desktop host the app works with its own computer, with an account and without', async () => {
  const page = await app.open(undefined, '/desktop');
  const machine = page.getByTestId('machine-selector');
  await machine.getByText('online').waitFor();

  await openAccount(page);
  await page.getByTestId('settings-account-sign-in').click();
  await signIn(page, app.platform.account);
  await openAccount(page);
  await page.getByTestId('settings-profile-card').getByText('Sam Rivers').waitFor();
  // The account must survive a new start. The page comes back in the settings, hence the way back
  // to the app.
  await page.reload();
  await page.getByTestId('settings-back-to-app').click();
  await machine.getByText('online').waitFor();
});

test('a desktop whose daemon did not start says why, and starts once the daemon has', async () => {
  // Caused before the page opens, so that its first start already meets the failure. The detail
  // must reach the user word for word.
  await app.platform.faults.cause({ desktop: { daemon: { phase: 'failed', detail: 'spawn EACCES' } } });
  const page = await app.open(undefined, '/desktop');

  await page.getByText('spawn EACCES').waitFor();
  await page.getByRole('button', { name: 'Restart the local service' }).click();
  await page.getByTestId('chat-composer').waitFor();
});

test("the page reports that the user's computer is offline, and continues by itself when it is back", async () => {
  await app.platform.faults.cause({ machineOffline: true });
  const page = await app.open(PHONE);
  await signIn(page, app.platform.account);
  await page.getByTestId('target-machine-offline').waitFor();

  // No reload and no press follows: the page has to notice by itself.
  await app.platform.faults.clear();
  await page.getByTestId('chat-composer').waitFor();
});

test('an empty conversation counts as the first screen, so that nothing after it waits for a timeout', async () => {
  const page = await openHome(app, PHONE);
  // Applies from the next load on. Timers of 5 s or more never fire, while one of 4999 ms runs as
  // usual, so a screen that waits for a long timeout would never get its menu. The block keeps
  // `wait` out of the page's globals.
  await page.addInitScript(`{
    const wait = setTimeout;
    setTimeout = (run, ms, ...rest) => (ms >= 5_000 ? 0 : wait(run, ms, ...rest));
  }`);
  await page.goto(`${app.platform.url}/?session=empty-conversation`);
  await shown(page, 'composer-plus-button').click();
  await shown(page, 'composer-plus-menu-item-image').waitFor();
});

test('a start without the server shows the saved conversation, and continues by itself once the server answers', async () => {
  const page = await openHome(app, PHONE);
  const band = shown(page, 'home-offline');
  const greeting = shown(page, 'chat-list').getByText('only a small stand-in').first();
  await greeting.waitFor();
  // The page stores its messages only when it is idle. The previews in its lists lack the end of the greeting.
  const saved = () => page.context().storageState({ indexedDB: true });
  // Reloading before the greeting is stored would leave nothing to show without the server.
  await expect.poll(async () => JSON.stringify(await saved())).toContain('list of steps');
  let isReachable = false;
  await page.route('**/v1/**', (route) => (isReachable ? route.continue() : route.abort()));
  // `page.route` doesn't cover sockets, so these are sent to an address where nothing should
  // answer. The flag is read for each new socket, so a later attempt to connect gets the real
  // address.
  await page.addInitScript(`
    WebSocket = new Proxy(WebSocket, {
      construct: (Socket, [url, ...rest]) => new Socket(globalThis.isReachable ? url : 'ws://127.0.0.1:9', ...rest),
    });
  `);
  await page.reload();
  await greeting.waitFor();
  await band.waitFor();

  // The route reads the variable of the test and the sockets read that of the page, so both must
  // change.
  isReachable = true;
  await page.evaluate('globalThis.isReachable = true');
  await band.waitFor({ state: 'detached' });
  await send(page, 'back again');
  await shown(page, 'chat-list').getByText('Hello! I am only a stand-in').first().waitFor();
});

test("a computer that has not answered yet isn't shown as offline, and receives messages", async () => {
  const page = await openHome(app);
  // The band might appear only for a moment, which a look at the end would miss. The observer
  // remembers it until the next load.
  await page.addInitScript(`
    new MutationObserver(() => {
      if (document.querySelector('[data-testid=home-offline]')) globalThis.wasCalledOffline = true;
    }).observe(document, { childList: true, subtree: true });
  `);
  // Comes after the first start, so that only the reloaded page has to wait for its computer.
  await app.platform.faults.cause({ answer: { to: '__rpc.hello', delayMs: 4_000, times: 9 } });
  await page.reload();
  await send(page, 'are you there');
  await shown(page, 'chat-list').getByText('are you there').first().waitFor();
  await shown(page, 'chat-list').getByText('I am only a stand-in').last().waitFor();
  expect(await page.evaluate('globalThis.wasCalledOffline')).toBeUndefined();
  // Fewer than nine answers may have been delayed, and the rest would slow down whatever uses the
  // platform next.
  await app.platform.faults.clear();
});
