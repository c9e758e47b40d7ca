import { afterAll, beforeAll, expect, test } from 'vitest';
import { signIn, startTestApp, type TestApp } from './support/app';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('a start that fails says so and offers another try', async () => {
  const page = await app.open(undefined, '/faults');
  await page.route('**/entry-*.js', (route) => route.abort());
  await page.goto(app.platform.url);
  const again = page.getByRole('button', { name: 'Try again' });
  await again.waitFor();
  expect(await page.locator('#startup-reason').textContent()).toContain('entry-');

  await page.unroute('**/entry-*.js');
  await again.click();
  await page.getByTestId('login-page').waitFor();
});

test('inside the desktop host the app works with its own computer, with an account and without', async () => {
  const page = await app.open(undefined, '/desktop');
  const machine = page.getByTestId(`machine-${app.platform.machine.id}`);
  await machine.getByText('online', { exact: true }).waitFor();

  await page.getByTestId('sign-in').click();
  await signIn(page, app.platform.account);
  await page.getByTestId('logout').waitFor();
  await page.reload();
  await page.getByText('connected', { exact: true }).waitFor();
  await machine.getByText('online', { exact: true }).waitFor();
});
