/** Host plugins: what the catalogue adds to a machine, and the links with which agents and other apps use them. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openEmptyConversation } from './support/chatList';
import { answerRequest } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

type Plugin = { id: string; installedVersion?: string; enabled: boolean };

const installed = async () => {
  const { machine } = app.platform;
  const answer = await machine.call({ scope: machine.id, method: 'list-host-plugins', params: {} });
  const { plugins } = answer as { plugins: Plugin[] };
  return Object.fromEntries(plugins.map(({ id, installedVersion }) => [id, installedVersion]));
};

test('plugins from the catalogue are installed, and then used in a conversation and by its links', async () => {
  const { page, conversation, field } = await openEmptyConversation(app);
  expect(await installed()).not.toHaveProperty('garden-calendar');
  await conversation.getByTestId('starter-garden-calendar:season').click();
  const next = page.getByTestId('plugin-setup-next');
  for (const step of ['Install', 'Connect in a terminal', 'Continue'])
    await next.getByText(step, { exact: true }).click();
  await expect.poll(() => field.inputValue()).toBe('Make a plan for the season.');
  expect(await installed()).toMatchObject({ 'garden-calendar': '1.2.0' });

  await conversation.getByTestId('starter-garden-journal:journal').click();
  await next.getByText('Install', { exact: true }).click();
  await expect.poll(() => field.inputValue()).toContain('my journal');

  await field.fill('what can plugins do?');
  await field.press('Enter');
  const keep = conversation.getByRole('button', { name: 'Keep in the journal' });
  await keep.waitFor();
  // The pointer must be over the message before it can find the button.
  await conversation.getByText('The Garden Calendar can do this for you').last().hover();
  await keep.click();
  await conversation.getByRole('button', { name: 'Garden Journal' }).click();
  const dialog = page.getByRole('dialog', { name: 'Garden Journal' });
  const journal = dialog.locator('iframe').contentFrame();
  await journal.getByText('The Garden Calendar can do this for you').waitFor();
  await dialog.getByRole('button', { name: 'Close', exact: true }).click();
  await conversation.getByTestId('composer-plus-button').click();
  await page.getByText('Read from the journal').click();
  await conversation.getByText('From the journal:').waitFor();

  await conversation.getByRole('link', { name: 'Show the schedule' }).first().click();
  const question = page.getByTestId('machine-call');
  await question.getByText('garden-calendar').waitFor();
  await answerRequest(question.getByRole('button', { name: 'Yes', exact: true }));
  await page.waitForURL('**/settings/scheduled-tasks');
});

test('the desktop brings its plugins up to date, and asks before a link from outside uses one', async () => {
  const page = await app.open(undefined, '/desktop');
  await page.getByTestId('chat-composer').filter({ visible: true }).waitFor();
  await expect.poll(installed).toMatchObject({ almanac: '1.0.0', 'frost-guard': '1.1.0' });

  const { machine, desktopUrl } = app.platform;
  const query = new URLSearchParams({
    machine: machine.id,
    plugin: 'almanac',
    action: 'keep',
    params: '{"text":"Beans"}',
  });
  const link = `norvo-host://plugin-action?${query}`;
  await page.goto(`${desktopUrl}&link=${encodeURIComponent(link)}`);
  const question = page.getByTestId('machine-call');
  await question.getByText('from outside the app').waitFor();
  expect(await question.innerText()).toMatch(/almanac.*keep.*text\s*Beans/s);
  expect(await question.getByRole('button').allInnerTexts()).toEqual(['', 'No', 'Yes']);
  await answerRequest(question.getByRole('button', { name: 'No' }));
  await question.waitFor({ state: 'detached' });
  expect(await page.getByText('Connecting').count()).toBe(0);

  await page.goto(`${desktopUrl}&link=${encodeURIComponent(link)}`);
  await answerRequest(question.getByRole('button', { name: 'Yes' }));
  await page.getByText('Done', { exact: true }).waitFor();
});
