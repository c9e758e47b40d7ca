/** The user's settings for a conversation's agent, and that the agent follows them. */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openEmptyConversation } from './support/chatList';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

const openConversation = async () => {
  const { page, conversation, field } = await openEmptyConversation(app);
  const say = async (words: string, answer: string | RegExp) => {
    await field.fill(words);
    await field.press('Enter');
    await conversation.getByText(answer).last().waitFor();
    await conversation.getByTestId('chat-send').waitFor();
  };
  return { page, conversation, field, say };
};

test('a mode, a model and a sandbox take effect at once, and a refused one is taken back', async () => {
  const { page, conversation, say } = await openConversation();
  const choose = async (control: string, choice: string) => {
    await conversation.getByTestId(control).click();
    await page.getByTestId(`${control}-${choice}`).click();
  };
  const mode = conversation.getByTestId('permission-mode');
  await choose('permission-mode', 'plan');
  await mode.getByText('Plan Mode').waitFor();
  await say('run echo planned', 'I only look and plan');
  await choose('permission-mode', 'bypassPermissions');
  await mode.getByText('Yolo Mode').waitFor();
  await say('run echo free', 'Done. The output is above.');
  await say('run ls /', 'My sandbox ends at my own folders');

  const sandbox = conversation.getByTestId('sandbox-policy');
  await choose('sandbox-policy', 'unrestricted');
  await sandbox.getByText('Full Access').waitFor();
  await say('tell me your setup', 'unrestricted');
  const refuse = (to: string) =>
    app.platform.faults.cause({ answer: { to, times: 9, error: 'The computer is busy' } });
  await refuse('set-sandbox-policy');
  await choose('sandbox-policy', 'workspace_write');
  const alert = page.getByRole('alertdialog').or(page.getByRole('dialog'));
  await alert.getByText('The computer is busy').waitFor();
  await alert.getByRole('button', { name: 'OK' }).click();
  await sandbox.getByText('Full Access').waitFor();

  const model = conversation.getByTestId('agent-input-model-button');
  await model.click();
  await page.getByTestId('profile-picker-model-stand-in-thinking').click();
  await model.getByText('Stand-in, thinking').waitFor();
  await say('tell me your setup', 'stand-in-thinking');
  await refuse('set-model');
  await refuse('switch-session-model');
  await model.click();
  await page.getByTestId('profile-picker-model-stand-in').click();
  await alert.getByText('Model: could not be changed').waitFor();
  await alert.getByRole('button', { name: 'OK' }).click();
  await model.getByText('Stand-in, thinking').waitFor();
});

test("settings that an agent doesn't support aren't offered, and a model that needs a restart says so", async () => {
  const { page, conversation, say } = await openConversation();
  const model = conversation.getByTestId('agent-input-model-button');
  await say('setup restart', 'a restart of the conversation');
  await page.reload();
  await model.click();
  await page.getByText('takes effect when the conversation restarts').waitFor();
  await page.getByTestId('profile-picker-model-stand-in-long').click();
  await page.getByText('Model: takes effect after a restart').waitFor();
  await page.getByRole('button', { name: 'OK' }).click();
  await say('setup locked', 'after a restart stand-in-long');
  await page.reload();
  await conversation.getByTestId('sandbox-policy').waitFor();
  expect(await conversation.getByTestId('permission-mode').count()).toBe(0);
});

test('a suggestion of a plugin leads through its setup first', async () => {
  const { page, conversation, field } = await openConversation();
  await conversation.getByTestId('starter-garden-calendar:season').click();
  const next = page.getByTestId('plugin-setup-next');
  for (const step of ['Install', 'Connect in a terminal', 'Continue'])
    await next.getByText(step, { exact: true }).click();
  await expect.poll(() => field.inputValue()).toBe('Make a plan for the season.');

  await conversation.getByTestId('starter-neighbours:connect').click();
  await next.getByText('Connect with the agent').click();
  const helped = page.getByTestId('chat-composer').filter({ visible: true });
  await expect.poll(() => helped.inputValue()).toContain('Help me to connect the neighbours');
});

test('the desktop app reports a project prompt that is too large, and offers a message that asks to shorten it', async () => {
  const page = await app.open(undefined, '/desktop');
  await page.getByTestId('chat-composer').filter({ visible: true }).fill('write a project prompt');
  await page.keyboard.press('Enter');
  await page.getByText('PROJECT.md has about 90.8 KB').waitFor();
  await page.getByText('Let the agent shorten it').click();
  const composer = page.getByTestId('chat-composer').filter({ visible: true });
  await expect.poll(() => composer.inputValue()).toContain('我的项目提示词 `PROJECT.md` 目前约 90.8 KB');
});
