import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { createQRMatrix } from '../src/components/ui/qr/qrMatrix';
import { qrShapes } from '../src/components/ui/qr/qrShapes';
import { DESKTOP, PHONE, signIn, startTestApp, type TestApp } from './support/app';
import { answerDialog, answerRequest } from './support/page';

/** In a browser, an edition that only supports email and password shows the same page as phones do. */
const IN_APP = { edition: 'vessu' };

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

/** A camera, and the code reader that browsers on phones have. It reads the value of `scan`. */
const CAMERA = `
  navigator.mediaDevices.getUserMedia = async () => document.createElement('canvas').captureStream();
  BarcodeDetector = class { detect = async () => (window.inView ? [{ rawValue: window.inView }] : []) };
`;

async function withCamera(page: Page): Promise<Page> {
  await page.addInitScript(CAMERA);
  await page.reload();
  return page;
}

async function scan(phone: Page, text: string) {
  await phone.getByTestId('qr-scanner').waitFor();
  await phone.evaluate((inView) => void Object.assign(window, { inView }), text);
  await phone.getByTestId('qr-scanner').waitFor({ state: 'detached' });
  await phone.evaluate(() => void Object.assign(window, { inView: '' }));
}

async function expectCode(page: Page, testId: string, text: string) {
  const drawn = () => page.getByTestId(testId).locator('path').first().getAttribute('d');
  await expect.poll(drawn).toBe(qrShapes(createQRMatrix(text, 'medium'), 224).modules);
}

async function expectAccount(page: Page, email: string) {
  await page
    .getByTestId('mobile-login-page')
    .or(page.getByTestId('browser-oauth-entry'))
    .waitFor({ state: 'detached' });
  await page.goto(`${app.platform.url}/settings/account`);
  await page.getByTestId('screen-settings-account').getByText(email).first().waitFor();
}

async function dismiss(page: Page, words: string) {
  await page.getByRole('dialog').getByText(words).waitFor();
  await answerDialog(page, 'OK');
}

test("with the keyboard alone: a wrong password, then a new account, whose password isn't stored anywhere", async () => {
  const page = await app.open(DESKTOP, '/', IN_APP);
  const type = async (testId: string, text: string) => {
    await page.getByTestId(testId).and(page.locator(':focus:read-write')).waitFor();
    await page.keyboard.press('ControlOrMeta+A');
    await page.keyboard.type(`${text}\n`);
  };

  await page.getByTestId('login-email-input').focus();
  await type('login-email-input', app.platform.account.email);
  await type('login-password-input', 'not the password');
  await dismiss(page, 'Wrong e-mail address or password');
  await page.getByTestId('login-error').waitFor();

  await page.getByRole('button', { name: 'Change email' }).press('Enter');
  await type('login-email-input', 'grace@example.org');
  await app.platform.faults.cause({ answer: { to: '/v1/auth/register', ran: true } });
  await type('register-password-input', 'a new password');
  await dismiss(page, 'Check your inbox');
  await expectAccount(page, 'grace@example.org');
  expect(JSON.stringify(await page.context().storageState({ indexedDB: true }))).not.toContain(
    'a new password',
  );
});

test('a phone that is signed in lets a computer in by the code that it shows', async () => {
  const [phone, computer] = await Promise.all([app.open(PHONE, '/', IN_APP).then(withCamera), app.open()]);
  await signIn(phone, app.platform.account);
  await expectAccount(phone, app.platform.account.email);

  const entry = computer.getByTestId('login-qr-entry');
  await entry.click();
  await computer.getByTestId('header-server-config-button').click();
  await computer.getByTestId('server-config-screen').waitFor();
  // Each Back closes what lies on top: the page, then the code.
  await computer.goBack();
  await computer.goBack();
  const registered = computer.waitForRequest('**/v1/auth/account/request');
  await entry.click();
  const key = Buffer.from((await registered).postDataJSON().publicKey, 'base64');
  const code = `pellu://terminal?${key.toString('base64url')}`;
  await expectCode(computer, 'qr-login-code', code);

  await phone.goto(`${app.platform.url}/settings`);
  await phone.getByTestId('settings-home-scan').click();
  await scan(phone, code);
  await phone.getByRole('button', { name: 'Confirm sign-in' }).click();
  await phone.getByText('Confirmed').waitFor();
  // No agents run in the browser that was let in.
  expect(await phone.getByTestId('computer-arrival').count()).toBe(0);
  await expectAccount(computer, app.platform.account.email);
});

test('a desktop that is signed in rejects a phone, and hands it a sign-in with the next code', async () => {
  const [phone, desktop] = await Promise.all([
    app.open(PHONE, '/', IN_APP).then(withCamera),
    app.open(DESKTOP, '/desktop', IN_APP),
  ]);
  await signIn(desktop, app.platform.account);
  await expectAccount(desktop, app.platform.account.email);

  const codeShownBy = async (button: string) => {
    const created = desktop.waitForResponse('**/v1/auth/handoff/create');
    await answerRequest(desktop.getByTestId(button));
    const code = `norvo-login://handoff?c=${(await (await created).json()).code}`;
    await expectCode(desktop, 'handoff-qr-code', code);
    return code;
  };
  const first = await codeShownBy('settings-account-handoff');
  // What belongs to the code is in sight as well.
  const panel = await desktop.getByTestId('handoff-qr-panel').boundingBox();
  expect((panel?.y ?? Infinity) + (panel?.height ?? 0)).toBeLessThanOrEqual(DESKTOP.viewport?.height ?? 0);
  await phone.getByTestId('login-handoff-scan').click();
  await scan(phone, first);

  const second = await codeShownBy('handoff-reject');
  await dismiss(phone, 'This code has expired');
  await phone.getByTestId('login-handoff-scan').click();
  await scan(phone, second);

  await answerRequest(desktop.getByTestId('handoff-approve'));
  await desktop.getByText('Your phone is signed in').waitFor();
  await expectAccount(phone, app.platform.account.email);
});
