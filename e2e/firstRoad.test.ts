import { hostname } from 'node:os';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PHONE, signIn, startTestApp, type TestApp } from './support/app';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('a person signs in, sees the computer go off and on line, and stays signed in after a reload', async () => {
  const page = await app.open(PHONE);
  const { email, password } = app.platform.account;

  await signIn(page, { email, password: `${password}?` });
  await page.getByRole('alert').waitFor();

  // The list of machines fails at the sign-in and again when the socket connects.
  await app.platform.faults.cause({ answer: { to: '/v1/machines', status: 500, times: 2 } });
  await signIn(page, { email, password });
  const machine = page.getByTestId(`machine-${app.platform.machine.id}`);
  await machine.getByText('online', { exact: true }).waitFor();
  expect(await machine.textContent()).toContain(hostname());

  await app.platform.faults.cause({ machineOffline: true });
  await machine.getByText('offline', { exact: true }).waitFor();
  await app.platform.faults.cause({ machineOffline: false });
  await machine.getByText('online', { exact: true }).waitFor();

  await page.reload();
  await machine.getByText('online', { exact: true }).waitFor();

  await page.getByTestId('logout').click();
  await page.getByTestId('login-page').waitFor();
});
