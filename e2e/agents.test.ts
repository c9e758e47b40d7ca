/** Agent definitions: the user creates one, the machine's agent works with it, and the user deletes it again. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('an agent is defined, opened, put to work and deleted', async () => {
  const page = await openHome(app, DESKTOP);
  await page.goto(`${app.platform.url}/machine/${app.platform.machine.id}`);
  await page.getByTestId('machine-settings-agents').click();
  await page.getByTestId('agent-new').click();
  await page.getByTestId('agent-form-name').waitFor();
  await page.keyboard.type('Explorer');
  await page.getByTestId('agent-scope-global').click();
  await page.getByTestId('agent-create').click();
  // The machine refuses an id that exists already, and the form keeps what was typed.
  await page.getByText('There is an agent "explorer" already.').waitFor();
  await page.getByRole('button', { name: 'OK' }).click();
  expect(await page.getByTestId('agent-form-id').inputValue()).toBe('explorer');
  await page.getByTestId('agent-form-name').fill('Code Reviewer');
  // The dialog stays until the machine has answered.
  await app.platform.faults.cause({ answer: { to: 'create-agent', delayMs: 2_000 } });
  await page.getByTestId('agent-create').click();
  await page.getByRole('button', { name: 'Close', exact: true }).last().click();
  await page.getByTestId('agent-create').getByText('Creating...').waitFor();
  await page.getByTestId('agent-form').waitFor({ state: 'detached' });

  await page.getByTestId('agent-code-reviewer').click();
  const details = page.getByTestId('screen-agent');
  await details.getByText('Global', { exact: true }).waitFor();
  expect(await details.innerText()).toContain('Model\n--');
  await page.goBack();

  const question = page.getByText('delete "Code Reviewer"?');
  await page.getByTestId('agent-code-reviewer').click({ delay: 800 });
  await question.waitFor();
  await page.getByRole('button', { name: 'Cancel', exact: true }).click();
  await page.getByTestId('agent-code-reviewer').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await question.waitFor();
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await page.getByTestId('agent-code-reviewer').waitFor({ state: 'detached' });
  await page.getByTestId('agent-gardener').waitFor();

  await page.goto(app.platform.url);
  await send(page, 'let the specialist Gardener work');
  await chatList(page).getByText('Gardener was told: Read').waitFor();
});
