/** Messages that are shown as cards: requests of the agent, events from outside, and the reports of threads. */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { answerRequest } from './support/page';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

const said = (page: Page, text: string) => chatList(page).getByText(text).last().waitFor();
async function sessionIn(folder: string): Promise<string | undefined> {
  const { machine } = app.platform;
  const answer = await machine.call({ scope: machine.id, method: 'list-sessions', params: {} });
  const { sessions } = answer as { sessions: { id: string; metadata: { path: string } }[] };
  return sessions.find(({ metadata }) => metadata.path.endsWith(`/${folder}`))?.id;
}

const request = (page: Page) =>
  chatList(page)
    .getByTestId(/^interaction-link-/)
    .last();

test('a parked command runs once it is approved on its page, which leads back', async () => {
  const page = await openHome(app);
  await send(page, 'wait for my approval');
  await request(page).getByText('Waiting for your answer').waitFor();
  await request(page).click();
  const card = page.getByTestId('interaction-request');
  await card.getByText('ls -la', { exact: true }).waitFor();
  await answerRequest(card.getByRole('button', { name: 'Allow once' }));
  await said(page, 'Thank you. The output is above.');
  await request(page).getByText('Handled').waitFor();

  // A settled request that was opened by a link has no page to go back to.
  await request(page).click();
  await page.getByText('This request has been handled').waitFor();
  await page.reload();
  await page.getByText('This request has been handled').waitFor();
  await page.goto(`${app.platform.url}/interact?machine=${app.platform.machine.id}&request=nothing`);
  await page.getByText('This request no longer exists').waitFor();
});

test('a permission can be given when its request comes after the call', async () => {
  const page = await openHome(app);
  await send(page, 'run echo late');
  await answerRequest(page.getByTestId('permission-request').getByTestId('permission-allow'));
  await said(page, 'Done. The output is above.');
  expect(await page.getByTestId('permission-request').count()).toBe(0);
});

test('a request is refused in words, which then appear below its card', async () => {
  const page = await openHome(app);
  await send(page, 'buy the seeds');
  const missing = chatList(page).getByRole('button', { name: 'Open order.pdf' });
  await expect.poll(() => missing.isDisabled()).toBe(true);
  await chatList(page).getByRole('button', { name: 'Answer in words' }).click();
  await app.platform.faults.cause({ answer: { to: 'card-answer', error: 'The line is dead' } });
  await send(page, 'too dear');
  await page.getByTestId('message-failed').waitFor();
  const dots = page.getByRole('progressbar', { name: 'assistant thinking' });
  await expect.poll(() => dots.count()).toBe(0);
  await chatList(page).getByRole('button', { name: 'Retry' }).click();
  await said(page, 'Not ordered. You said: “too dear”');
  await chatList(page)
    .getByTestId(/^card-reply-text-/)
    .getByText('too dear')
    .waitFor();
});

test("a mail shows its whole text on request, and none of its message's markup", async () => {
  const page = await openHome(app);
  await send(page, 'check the mail');
  await chatList(page).getByText('Hazel Seeds <orders@seeds.example>').waitFor();
  expect(await chatList(page).getByText('external-source-event').count()).toBe(0);
  await chatList(page).getByText('Read full message').click();
  await said(page, 'Sow the carrots first');
  await chatList(page).getByText('Collapse', { exact: true }).click();
  await chatList(page).getByText('Read full message').waitFor();
  await chatList(page).getByText('Show processing instructions').click();
  await said(page, 'Answer only what needs an answer.');
});

test('a thread reports its result, and a reply is forked into the working tree that the user picks', async () => {
  const page = await openHome(app);
  await send(page, 'dispatch hello');
  const report = chatList(page).getByTestId(/^thread-report-line-/);
  await report.getByText('Plan the spring beds · Completed').waitFor();
  const thread = page.getByTestId('wobba-sidebar').getByText('Plan the spring beds');
  await page.getByTestId('thread-history').click();
  await thread.click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Archive' }).click();
  await thread.waitFor({ state: 'detached' });
  expect(await chatList(page).getByText('Plan the spring beds').allInnerTexts()).toEqual([
    'Plan the spring beds · Completed',
  ]);

  await send(page, 'run git worktree add ../second-garden');
  await answerRequest(page.getByRole('button', { name: 'Yes', exact: true }));
  await chatList(page).getByText('Done. The output is above.').click({ button: 'right' });
  await page.getByText('New chat from here').click();
  await page.getByTestId('fork-workdir').getByRole('radio', { name: 'second-garden' }).click();
  await page.getByTestId('fork-workdir').getByRole('button', { name: 'Fork' }).click();
  await expect.poll(() => sessionIn('second-garden')).toBeDefined();
  await page.getByTestId(`conversation-${await sessionIn('second-garden')}`).waitFor();
});

test('"/clear" starts a new context once the agent has finished, and keeps the earlier conversation readable', async () => {
  const page = await openHome(app);
  const startNew = page.getByRole('button', { name: 'Start new' });
  await send(page, 'essay 60000');
  await page.getByTestId('live-tail').waitFor();
  await send(page, '/clear');
  await startNew.click();
  await page.getByText('Wobba is still replying.').waitFor();
  await page.getByRole('button', { name: 'OK' }).click();
  // Sooner, the click would count as the second of a double click on "Send".
  await page.waitForTimeout(600);
  await page.getByTestId('chat-abort').click();
  await page.getByTestId('chat-send').waitFor();

  await send(page, '/clear');
  await startNew.click();
  await said(page, 'New conversation below');
  expect(await chatList(page).getByText('essay 60000').count()).toBe(0);
  await send(page, 'hello again');
  await said(page, 'I am only a stand-in');
  await chatList(page).getByText('View earlier conversation').click();
  await said(page, 'essay 60000');
});
