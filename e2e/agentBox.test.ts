import { afterAll, beforeAll, test } from 'vitest';
import { PHONE, signIn, startTestApp, type TestApp } from './support/app';
import { answerDialog } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('a home agent box is set up, after a wrong password, and a browser says that it has no Bluetooth', async () => {
  const page = await app.open(PHONE);
  await signIn(page, app.platform.account);
  await page.goto(`${app.platform.url}/settings`);
  await page.getByTestId('settings-orlet-setup').click();
  await page.getByText('这台手机不支持蓝牙低功耗').waitFor();

  await page.goto(`${app.platform.url}/dev/controls`);
  await page.getByTestId('practice-bluetooth').click();
  await page.getByTestId('practice-box-setup').click();
  await page.getByTestId('orlet-box-Norvo-4f2a').click();
  const join = async (password: string) => {
    await page.getByTestId('orlet-wifi-Willow House').click();
    // The password field is focused already.
    await page.keyboard.type(password);
    await page.keyboard.press('Enter');
  };
  await join('wrong');
  await page.getByText('盒子没能连上「Willow House」：密码可能不对').waitFor();
  await page.getByTestId('orlet-setup-retry').click();
  await join('leeks and beans');
  await page.getByTestId('orlet-setup-enrolling').waitFor();
  await page.getByRole('dialog').getByText('“Norvo-4f2a” will be signed in').waitFor();
  await answerDialog(page, 'Confirm sign-in');
  await page.getByText('已连上「Willow House」，地址 192.168.1.42').waitFor();
  await page.getByTestId('orlet-setup-finish').click();
  await page.getByTestId('controls-page').waitFor();
});
