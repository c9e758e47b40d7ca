/** The remaining quota of a conversation's model. */
import { afterEach, beforeEach, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openEmptyConversation, openHome } from './support/chatList';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

test('the composer shows the remaining quota of each model, and updates it while the agent works', async () => {
  const { page, conversation, field } = await openEmptyConversation(app);
  const status = conversation.getByTestId('quota-status');
  const details = page.getByTestId('quota-popover');
  const choose = async (model: string) => {
    await conversation.getByTestId('agent-input-model-button').click();
    await page.getByTestId(`profile-picker-model-${model}`).click();
  };
  await choose('stand-in-managed');
  await status.getByText('Balance ¥212.50').click();
  await details.getByText('Topped up ¥250.00').waitFor();
  await page.keyboard.press('Escape');

  await choose('stand-in-team');
  await status.getByText('Team · 62% left this week').click();
  await details.getByText('Provided by Garden club').waitFor();
  await page.keyboard.press('Escape');

  await choose('sub-claude:stand-in');
  await status.getByText('Claude: 26% left').waitFor();
  await field.fill('hello');
  await field.press('Enter');
  await status.getByText('Claude: 25% left').click();
  await details.getByText('74% left').waitFor();
});

test('the picker of a persona shows the limits of each source above its models', async () => {
  const page = await openHome(app);
  const button = page.getByTestId('agent-input-model-button').filter({ visible: true });
  await button.click();
  const picker = page.getByTestId('wobba-model-picker');
  await picker.getByText('Weekly · all models').waitFor();
  await picker.getByText('Topped up ¥250.00 · used ¥37.50').waitFor();
  await picker.getByTestId('wobba-model-source-sub-claude').click();
  await picker.getByText('Weekly 74% used').waitFor();
  await picker.getByTestId('wobba-model-source-sub-claude').click();
  await picker.getByTestId('profile-picker-model-sub-claude:stand-in').click();
  await button.getByText('Stand-in, by').waitFor();

  // The conversation's own choice must not replace the automatic model, to which the user can go back.
  await button.click();
  await picker.getByRole('radio', { name: 'Stand-in, by subscription', checked: true }).waitFor();
  await picker.getByTestId('wobba-model-automatic').click();
  await button.getByText('Stand-in', { exact: true }).waitFor();
});
