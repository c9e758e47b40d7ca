/** The user's subscription with a vendor: connected from a list of models, used, and disconnected again. */
import { afterEach, beforeEach, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openEmptyConversation } from './support/chatList';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

test('a subscription is connected on the page of its vendor, and its models come and go with it', async () => {
  const { page, conversation } = await openEmptyConversation(app);
  const openModels = () => conversation.getByTestId('agent-input-model-button').click();
  const connect = page.getByTestId('profile-picker-connect-chatgpt');
  const address = page.getByTestId('subscription-sign-in-address');
  const answerVendor = async (answer: 'allow' | 'deny') => {
    const opener = page.getByTestId('subscription-sign-in-open');
    const [vendor] = await Promise.all([page.context().waitForEvent('page'), opener.click()]);
    await vendor.locator(`button[value=${answer}]`).click();
    await vendor.waitForURL('**/auth/callback?**');
    const url = vendor.url();
    await vendor.close();
    await address.fill(url);
    await address.press('Enter');
  };

  await openModels();
  await page.getByTestId('profile-picker-section-subscription:claude-quota').getByText('26% left').waitFor();
  // Closing the dialog doesn't count as a failure.
  await connect.click();
  await address.fill('http://localhost/elsewhere');
  await address.press('Enter');
  await page.getByText('This is not the address').waitFor();
  await page.keyboard.press('Escape');
  await connect.click();
  await answerVendor('deny');
  await page.getByText('was not allowed to share your subscription').waitFor();
  await page.getByRole('button', { name: 'OK', exact: true }).click();

  await connect.click();
  await answerVendor('allow');
  await page.getByTestId('profile-picker-section-subscription:codex-quota').getByText('88% left').waitFor();
  await connect.waitFor({ state: 'detached' });
  await page.getByTestId('profile-picker-model-sub-codex:stand-in').click();
  await conversation.getByTestId('quota-status').getByText('88% left').waitFor();

  await page.goto(`${app.platform.url}/settings/profiles`);
  await page.getByTestId('model-source-manage-codex').click();
  await page.getByRole('button', { name: 'Disconnect' }).click();
  await page.getByTestId('model-source-sub-codex').waitFor({ state: 'detached' });
});
