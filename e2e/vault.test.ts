/** The vault of a machine, used from a paired browser and on the machine itself. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { shown } from './support/page';
import { recordTraffic } from './support/recordTraffic';

const SECRET = 'brambles & thorns at dusk';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

async function openVault(page: Page): Promise<void> {
  await shown(page, 'icon-rail').getByTestId('open-settings').click();
  await shown(page, 'settings-nav-secrets').click();
}

test('a browser is paired by its code, and stores a value that only the machine can read', async () => {
  const desktop = await app.open(DESKTOP, '/desktop');
  await openVault(desktop);
  const browser = await openHome(app, DESKTOP);
  const { wire, logged } = recordTraffic(browser);
  await browser.reload();
  await openVault(browser);
  expect(await shown(browser, 'secret-reveal-weather-station').isDisabled()).toBe(true);

  await shown(browser, 'secrets-add').click();
  await browser.getByRole('dialog').getByRole('textbox').fill('fence');
  await browser.getByRole('button', { name: 'Next', exact: true }).click();
  await browser.getByRole('dialog').getByRole('textbox').fill('Opens the gate');
  await browser.getByRole('button', { name: 'Next', exact: true }).click();
  await shown(browser, 'secure-input-pair').click();
  const code = await shown(browser, 'secure-input-pair-code').innerText();
  expect(code).toMatch(/^\d{6}$/);
  // The button that had the focus is gone, and a screen reader says the digits, not a number.
  const focused = browser.getByRole('dialog').locator(':focus');
  await focused.getByRole('img', { name: [...code].join(' '), exact: true }).waitFor();

  // The machine refuses a wrong code, and the browser must start the pairing again.
  await shown(desktop, 'device-trust-code').fill(code === '000000' ? '000001' : '000000');
  await shown(desktop, 'device-trust-approve').click();
  await desktop.getByText('The device was not approved').waitFor();
  await shown(browser, 'secure-input-pair').click();
  const second = await shown(browser, 'secure-input-pair-code').innerText();
  await shown(desktop, 'device-trust-code').fill(`${second.slice(0, 3)} ${second.slice(3)}`);
  await shown(desktop, 'device-trust-approve').click();
  await shown(browser, 'secure-input-pair-accept').click();

  await shown(browser, 'secure-input-value').fill(SECRET);
  await shown(browser, 'secure-input-submit').click();
  await shown(browser, 'secret-row-fence').getByText('Opens the gate').waitFor();

  const stored = await browser.evaluate(async () => {
    const databases = (await indexedDB.databases()).map(({ name }) => name);
    return JSON.stringify([{ ...localStorage }, { ...sessionStorage }, document.cookie, databases]);
  });
  const sent = [...wire, ...logged].join('\n');
  expect(sent).toContain('platform.secureInput.submit');
  expect(stored).toContain('device-trust.pin.v1');
  for (const word of ['brambles', 'thorns', 'dusk', btoa(SECRET).slice(0, 16)]) {
    expect(sent).not.toContain(word);
    expect(stored).not.toContain(word);
  }

  // On the machine itself, the value stays visible until the page is left.
  await desktop.reload();
  await shown(desktop, 'secret-reveal-fence').click();
  expect(await shown(desktop, 'secret-value-text-fence').innerText()).toBe(SECRET);

  // A copied value is removed from the clipboard after a minute, even if the window was reloaded.
  await desktop.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await shown(desktop, 'secret-copy-fence').click();
  await desktop.getByText(/^Copied/).waitFor();
  const clipboard = () => desktop.evaluate(() => navigator.clipboard.readText());
  expect(await clipboard()).toBe(SECRET);
  await desktop.clock.setSystemTime(Date.now() + 61_000);
  await desktop.goto(app.platform.url);
  await expect.poll(clipboard, { timeout: 15_000 }).toBe('');
});

test('an earlier vault is imported on the machine, and opened with its own password', async () => {
  const { machine } = app.platform;
  const ask = (method: string, params: object) =>
    machine.call({ scope: machine.id, method, params: { ...params } });
  await ask('queue-message', { sessionId: 'welcome', id: 'put-away', text: 'a new vault, fast' });
  await expect
    .poll(() => ask('plugin-rpc', { pluginId: 'agent-secrets', method: 'status' }))
    .toMatchObject({ data: { initialized: false } });

  const desktop = await app.open(DESKTOP, '/desktop');
  await openVault(desktop);
  await shown(desktop, 'secrets-import-legacy').click();
  await shown(desktop, 'secure-input-value').fill('wrong');
  await desktop.keyboard.press('Enter');
  await shown(desktop, 'secure-input-error').waitFor();
  await shown(desktop, 'secure-input-value').fill('evergreen');
  await desktop.keyboard.press('Enter');
  await shown(desktop, 'secrets-lock').waitFor();
  await shown(desktop, 'secret-reveal-github-token').click();
  expect(await shown(desktop, 'secret-value-text-github-token').innerText()).toBe('ghp_made_up_0000');

  // A private key keeps its line breaks, and the replaced value is hidden.
  const key = '-----BEGIN KEY-----\nclover\n-----END KEY-----\n';
  await shown(desktop, 'secret-reenter-github-token').click();
  const field = shown(desktop, 'secure-input-value');
  await field.focus();
  await field.evaluate((input, text) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/plain', text);
    input.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }));
  }, key);
  await shown(desktop, 'secure-input-submit').click();
  await field.waitFor({ state: 'detached' });
  await shown(desktop, 'secret-reveal-github-token').click();
  expect(await shown(desktop, 'secret-value-text-github-token').textContent()).toBe(key);
  await shown(desktop, 'secrets-lock').click();
  await shown(desktop, 'secret-value-github-token').waitFor({ state: 'detached' });
  await shown(desktop, 'secrets-unlock').waitFor();
});
