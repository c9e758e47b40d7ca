/** Secrets that agents request: where the user finds the request, and that the value is only sent sealed. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { answerDialog } from './support/page';
import { recordTraffic } from './support/recordTraffic';

const SECRET = 'larkspur & toadflax';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const on = (page: Page, testId: string | RegExp) => page.getByTestId(testId).filter({ visible: true }).last();
const said = (page: Page, text: string | RegExp) => chatList(page).getByText(text).last().waitFor();

test('a password waits until the vault is open, and is then kept there', async () => {
  const { machine } = app.platform;
  const params = { pluginId: 'agent-secrets', method: 'lock' };
  await machine.call({ scope: machine.id, method: 'plugin-rpc', params });
  const desktop = await app.open(DESKTOP, '/desktop');
  await chatList(desktop).waitFor();
  await send(desktop, 'password, please');
  await on(desktop, /^interaction-link-/).click();

  await on(desktop, 'secret-prompt-vault').click();
  await on(desktop, 'secure-input-value').fill('evergreen');
  await desktop.keyboard.press('Enter');
  await on(desktop, 'secret-prompt-lifetime-vault').getByText('weather-station-password').waitFor();
  await on(desktop, 'secret-prompt-input').fill(SECRET);
  await on(desktop, 'secret-prompt-submit').click();
  await said(desktop, 'The vault has it as');

  await desktop.goto(new URL('/settings/secrets', desktop.url()).href);
  await on(desktop, 'secret-reveal-weather-station-password').click();
  const value = on(desktop, 'secret-value-text-weather-station-password');
  expect(await value.innerText()).toBe(SECRET);

  // Another request for the same name would replace it.
  await desktop.goto(app.platform.url);
  await send(desktop, 'password, please');
  await on(desktop, /^interaction-link-/)
    .getByText('Waiting for your answer')
    .click();
  await on(desktop, 'secret-prompt-input').fill('bindweed');
  await on(desktop, 'secret-prompt-submit').click();
  await desktop.getByRole('dialog').getByText('exists already').waitFor();
  await answerDialog(desktop, 'Cancel');
  expect(await on(desktop, 'secret-prompt-input').inputValue()).toBe('bindweed');
  await on(desktop, 'secret-prompt-submit').click();
  await answerDialog(desktop, 'Replace');
  await on(desktop, 'secret-prompt-input').waitFor({ state: 'detached' });
  await desktop.goto(new URL('/settings/secrets', desktop.url()).href);
  await on(desktop, 'secret-reveal-weather-station-password').click();
  expect(await value.innerText()).toBe('bindweed');
});

test('a notice leads to the thread with the request, and the value leaves the page only sealed', async () => {
  const page = await openHome(app, DESKTOP);
  const { wire, logged } = recordTraffic(page);
  await page.reload();

  await send(page, 'read the rain gauge');
  const notice = on(page, 'secret-prompt-notice');
  await notice.getByText('PIN of the garden gate').waitFor();
  await notice.getByText('Enter', { exact: true }).click();
  const field = on(page, 'secret-prompt-input');
  await expect.poll(() => field.evaluate((input) => input === document.activeElement)).toBe(true);
  await page.keyboard.type(SECRET);
  await app.platform.faults.cause({
    answer: { to: 'secret-prompt-submit', error: 'Target socket disconnected' },
  });
  await page.keyboard.press('Enter');
  await on(page, 'secret-prompt-error').getByText('Send it again').waitFor();
  await on(page, 'secret-prompt-submit').click();
  await said(page, '•'.repeat(SECRET.length));

  const stored = await page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]));
  const sent = [...wire, ...logged].join('\n');
  expect(sent).toContain('secret-prompt-submit');
  expect(stored).toContain('secret-prompt-announced-v1');
  for (const word of ['larkspur', 'toadflax', btoa(SECRET).slice(0, 16)]) {
    expect(sent).not.toContain(word);
    expect(stored).not.toContain(word);
  }
});

test('a request that is opened by itself leads to the vault, and still waits after a reload', async () => {
  const { machine } = app.platform;
  const params = { pluginId: 'agent-secrets', method: 'lock' };
  await machine.call({ scope: machine.id, method: 'plugin-rpc', params });
  const page = await openHome(app, DESKTOP);
  await send(page, 'password, please');
  // The answered requests of earlier messages have such links, too.
  await on(page, /^interaction-link-/)
    .getByText('Waiting for your answer')
    .click();
  await on(page, 'secret-prompt-open-secrets').waitFor();
  await page.reload();
  await on(page, 'secret-prompt-open-secrets').click();
  await on(page, 'secrets-request').waitFor();
  await page.reload();
  await on(page, 'secrets-request').waitFor();
});
