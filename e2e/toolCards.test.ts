import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { chatList, distanceFromTail, openHome, send } from './support/chatList';
import { answerRequest, shown } from './support/page';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

test('the user allows a tool once, always, or not at all', async () => {
  const page = await openHome(app);
  const request = page.getByTestId('permission-request');
  const answer = (choice: string) => answerRequest(request.getByTestId(`permission-${choice}`));
  const done = (words: string, times: number) =>
    expect.poll(() => chatList(page).getByText(words).count()).toBe(times);
  const report = 'The output is above.';

  await send(page, 'run echo one');
  await request.getByText('echo one', { exact: true }).waitFor();
  await answer('allow');
  await done(report, 1);
  await send(page, 'run echo one');
  await answer('for-tool');
  await done(report, 2);
  await send(page, 'run echo one');
  await done(report, 3);

  await send(page, 'edit the list');
  await answer('all-edits');
  await done('I changed one line', 1);
  await send(page, 'edit the list');
  await done('I changed one line', 2);

  await send(page, 'run echo two');
  await answer('refuse');
  await page.getByTestId('chat-abort').waitFor({ state: 'detached' });
  await request.waitFor({ state: 'detached' });
  await done(report, 3);
});

test('a long file that the agent wants to write is shown from its start, and its answers stand below all of it', async () => {
  const page = await openHome(app);
  await send(page, 'write a diary');
  const allow = shown(page, 'permission-allow');
  const place = async (day: number) =>
    (await chatList(page).getByText(`Day ${day}: watered`).boundingBox())?.y ?? 0;
  await expect.poll(() => place(1)).toBeGreaterThan(0);
  expect(await place(1)).toBeLessThan(400);
  await page.getByTestId('chat-scroll-to-bottom').click();
  await expect.poll(() => distanceFromTail(page)).toBeLessThan(2);
  const answers = await allow.boundingBox();
  expect(await place(200)).toBeLessThan(answers?.y ?? 0);
  await answerRequest(allow);
  await chatList(page).getByText('The diary is written.').waitFor();
});

test("an answer that didn't reach the agent is reported as failed, and can be given again", async () => {
  const page = await openHome(app);
  const form = page.getByTestId('permission-request');
  const failure = form.getByText('Not submitted: The line is dead');
  await send(page, 'run echo one');
  await app.platform.faults.cause({ answer: { to: 'permission', error: 'The line is dead' } });
  await answerRequest(form.getByTestId('permission-allow'));
  await failure.waitFor();
  await answerRequest(form.getByTestId('permission-allow'));
  await chatList(page).getByText('The output is above.').waitFor();

  await send(page, 'ask me something');
  for (const option of ['Beans', 'Spade', 'Rake']) await form.getByText(option, { exact: true }).click();
  const submit = form.getByTestId('question-submit');

  await app.platform.faults.cause({ answer: { to: 'permission', error: 'The line is dead', delayMs: 300 } });
  await submit.click();
  await expect.poll(() => submit.isDisabled()).toBe(true);
  await failure.waitFor();
  expect(await form.locator('[aria-checked=true]').count()).toBe(3);
  await submit.click();
  await chatList(page).getByText('You chose Beans, and Spade and Rake.').waitFor();
});

test("a card keeps its state, and huge inputs don't block the app", async () => {
  const page = await openHome(app);
  await send(page, 'search beans');
  await chatList(page).getByText('I found').waitFor();
  const steps = page.getByTestId('tool-step-trail');
  const card = page.getByTestId('tool-view').filter({ hasText: 'Search Files' });
  const isOpen = () => card.getByTestId('tool-header').getAttribute('aria-expanded');
  await steps.click();
  await card.getByTestId('tool-header').click();
  await card.getByText('todo.md').waitFor();
  await steps.click();
  await card.waitFor({ state: 'detached' });
  await steps.click();
  expect(await isOpen()).toBe('true');

  await send(page, 'a huge input');
  for (const tool of ['nested', 'long']) {
    const request = page.getByTestId('permission-request').filter({ hasText: tool });
    const call = page.getByTestId('tool-view').filter({ hasText: tool });
    await call.getByTestId('tool-header').click();
    await call.getByText('Show more').waitFor();
    await answerRequest(request.getByTestId('permission-allow'));
    await request.waitFor({ state: 'detached' });
  }
  await chatList(page).getByText('That was a lot.').waitFor();
});
