/**
 * The requests of agents, and the places in which the user finds and answers them: the conversation, a notice, a link.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { answerRequest, shown } from './support/page';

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

/** The address of the pending request. */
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
  // A choice leads to the next question by itself.
  await pager.getByRole('radio').first().click();
  await pager.getByText('2/3').waitFor();
  await pager.getByRole('checkbox').nth(1).click();
  const next = pager.getByTestId('decision-next-question');
  const { x = 0, y = 0 } = (await next.boundingBox()) ?? {};
  await next.click();
  await pager.getByPlaceholder('Other: write your own answer').fill('After the rain');
  await page.reload();
  // What was answered stays answered.
  await pager.getByText('1/3').waitFor();
  for (const place of ['2/3', '3/3']) {
    await next.click();
    await pager.getByText(place).waitFor();
  }
  const answer = pager.getByRole('button', { name: 'Submit', exact: true });
  await answer.click({ trial: true });
  // Whoever presses "Next question" once too often must not dismiss the card.
  await page.touchscreen.tap(x + 20, y + 16);
  await answer.click();
  // The page leads back to the conversation, in which the agent repeats the answers.
  await said(page, 'Picked: Tomatoes, Rake, After the rain');
  await said(page, 'I have all I need for the plan.');
});

test('on a machine without cards a question is announced elsewhere, and answered at the end of its conversation', async () => {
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
  await form.waitFor();
  await form.getByRole('radio', { name: 'Beans' }).click();
  await form.getByRole('button', { name: 'Send' }).click();
  await said(page, 'The sunny bed goes to: Beans.');
});

test('after the machine was offline, every view shows the current state of old requests, and new ones', async () => {
  const { platform } = app;
  const page = await openHome(app);
  await send(page, 'buy the seeds');
  await shown(page, /^interaction-link-/).waitFor();
  const { path } = await requestAddress();
  const request = await page.context().newPage();
  await request.goto(platform.url + path);
  const confirm = request.getByTestId('decision-answer-confirm');
  await confirm.waitFor();
  const clover = page.getByTestId('sidebar-row-clover-main');
  await clover.getByRole('img', { name: 'Idle' }).waitFor();

  await platform.faults.cause({ machineOffline: true });
  await platform.machine.call({ scope: 'welcome', method: 'abort', params: {} });
  const params = { id: 'invitation', text: 'invite the neighbours' };
  await platform.machine.call({ scope: 'clover-main', method: 'queue-message', params });
  await expect.poll(async () => (await requestAddress()).cardId).toBeTruthy();
  await callMachine('card-snooze', { cardId: (await requestAddress()).cardId });
  await platform.faults.cause({ machineOffline: false });
  await shown(page, /^interaction-status-/)
    .getByText('Withdrawn')
    .waitFor();
  await confirm.waitFor({ state: 'detached' });
  await clover.getByRole('img', { name: 'Waiting', exact: true }).waitFor();
});

test('a question that somebody else has answered neither appears late nor stays', async () => {
  const { faults } = app.platform;
  const page = await openHome(app);
  const answerElsewhere = async () => {
    const open = async () => {
      const { data } = (await callMachine('user-question-list', {})) as {
        data: { questions: { id: string }[] };
      };
      return data.questions[0]?.id;
    };
    await expect.poll(open).toBeTruthy();
    const answers = { plant: { selected: ['Carrots'] } };
    await callMachine('user-question-answer', { questionId: await open(), answers });
  };
  const form = shown(page, 'user-question');

  // The event that the question was answered arrives before the question.
  await faults.cause({ pushes: { delayMs: 2000, reverse: true } });
  await send(page, 'choose with me');
  await answerElsewhere();
  await said(page, 'The sunny bed goes to: Carrots.');
  await faults.clear();
  expect(await form.count()).toBe(0);

  // This time, that event doesn't arrive at all.
  await send(page, 'choose with me');
  await form.waitFor();
  await form.getByRole('radio', { name: 'Beans' }).click();
  await faults.cause({ pushes: { delayMs: 60_000 } });
  await answerElsewhere();
  await form.getByRole('button', { name: 'Send' }).click();
  await page.getByText('This request was already handled').waitFor();
  await shown(page, 'user-question-handled').waitFor({ state: 'detached' });
  expect(await form.count()).toBe(0);
});

test('a request that was opened by its link leads to the conversation that asked', async () => {
  const home = await openHome(app);
  const params = { id: 'invitation', text: 'invite the neighbours' };
  await app.platform.machine.call({ scope: 'clover-main', method: 'queue-message', params });
  await expect.poll(async () => (await requestAddress()).cardId).toBeTruthy();
  const page = await home.context().newPage();
  await page.goto(app.platform.url + (await requestAddress()).path);
  await answerRequest(page.getByTestId('decision-answer-confirm'));
  await said(page, 'The invitation is on its way.');
});

test.each([
  ['ask me something', 'What shall we plant first?'],
  ['interview me', 'Which plant gets the sunny bed?'],
])('a form that is taller than the screen opens at its first question: %s', async (message, text) => {
  const page = await openHome(app, PHONE);
  await send(page, message);
  const question = chatList(page).getByText(text);
  await question.waitFor();
  await expect.poll(async () => (await question.boundingBox())?.y).toBeGreaterThan(100);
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
