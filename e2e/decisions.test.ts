/** What agents ask, and the places where it is found and answered: the conversation, a notice, a link. */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

const said = (page: Page, text: string | RegExp) => chatList(page).getByText(text).last().waitFor();

const callMachine = (method: string, params: Record<string, unknown>) => {
  const { machine } = app.platform;
  return machine.call({ scope: machine.id, method, params });
};

/** The address of the request that waits. */
async function requestAddress(): Promise<{ cardId: string; path: string }> {
  const { cards } = (await callMachine('card-list', { status: 'pending' })) as { cards: { id: string }[] };
  const cardId = cards[0]?.id ?? '';
  return { cardId, path: `/interact?machine=${app.platform.machine.id}&request=${cardId}` };
}

test('several questions are answered on their page, one after another, by options and in own words', async () => {
  const page = await openHome(app, PHONE);
  await send(page, 'interview me');
  await shown(page, /^inline-choice-question-/)
    .first()
    .waitFor();
  const { path } = await requestAddress();
  await page.goto(app.platform.url + path);

  const pager = page.getByTestId('decision-pager');
  await pager.getByText('1/3').waitFor();
  expect(await pager.getByTestId('decision-submit').isDisabled()).toBe(true);
  // A choice leads on by itself.
  await pager.getByRole('radio').first().click();
  await pager.getByText('2/3').waitFor();
  await pager.getByRole('checkbox').nth(1).click();
  await pager.getByTestId('decision-next-question').click();
  await pager.getByPlaceholder('Other: write your own answer').fill('After the rain');
  await pager.getByRole('button', { name: 'Submit', exact: true }).click();
  // The page leads back to the conversation, which tells what was answered.
  await said(page, 'Picked: Tomatoes, Rake, After the rain');
  await said(page, 'I have all I need for the plan.');
});

test('on a machine without cards a question is announced elsewhere, and answered at the foot of its conversation', async () => {
  const error = 'Unknown method: card-capabilities';
  await app.platform.faults.cause({ answer: { to: 'card-capabilities', times: 99, error } });
  const page = await openHome(app);
  const openRequests = () => shown(page, 'legacy-requests').click();
  await send(page, 'choose with me');
  await openRequests();
  await shown(page, 'user-question').waitFor();
  expect(await page.getByText('Your choice is needed').count()).toBe(0);

  await page.goto(`${app.platform.url}/ideas`);
  await page.getByText('Your choice is needed').waitFor();
  await page.getByText('Choose', { exact: true }).click();
  await openRequests();
  const form = shown(page, 'user-question');
  await form.getByRole('radio', { name: 'Beans' }).click();
  await form.getByRole('button', { name: 'Send' }).click();
  await said(page, 'The sunny bed goes to: Beans.');
});

test('a request that another device answers leaves the screen', async () => {
  const page = await openHome(app);
  await send(page, 'wait for my approval');
  await shown(page, /^interaction-link-/)
    .last()
    .click();
  await page.getByRole('button', { name: 'Allow once' }).waitFor();
  const { cardId } = await requestAddress();
  await callMachine('card-answer', { cardId, choiceIds: ['allow_once'], note: null, actor: 'human' });
  await said(page, 'Thank you. The output is above.');
});
