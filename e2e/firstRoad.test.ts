import type { BrowserContextOptions, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { DESKTOP, PHONE, signIn, startTestApp, type TestApp } from './support/app';
import { answerDialog } from './support/page';
import { openAccount } from './support/sidebar';

const QUESTION = 'essay 1500';
const LAST_WORDS = 'That is the end of the essay.';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

async function send(page: Page, text: string) {
  await page.getByTestId('chat-composer').fill(text);
  await page.getByTestId('chat-send').click();
}

const inTranscript = (page: Page, text: string | RegExp) => page.getByTestId('chat-list').getByText(text);

/** Waits until the turn is over, and checks that the transcript contains each of the texts exactly once. */
async function expectSettled(page: Page, texts: string[]) {
  for (const text of texts) await inTranscript(page, text).first().waitFor();
  await page.getByTestId('chat-abort').waitFor({ state: 'detached' });
  for (const text of texts) await expect.poll(() => inTranscript(page, text).count()).toBe(1);
}

test.each<[string, BrowserContextOptions]>([
  ['phone', PHONE],
  ['desktop', DESKTOP],
])('on a %s a person signs in, sees an answer stream in, and finds all of it again', async (name, window) => {
  const page = await app.open(window);
  const field = page.getByTestId('chat-composer');
  // The list of machines fails at the sign-in and again when the socket connects.
  await app.platform.faults.cause({ answer: { to: '/v1/machines', status: 500, times: 2 } });
  await signIn(page, app.platform.account);

  await send(page, QUESTION);
  await page.getByTestId('live-tail').getByText('1.', { exact: true }).waitFor();
  await expectSettled(page, [QUESTION, LAST_WORDS]);

  await field.pressSequentially('not sent yet');
  await page.reload();
  await expectSettled(page, [QUESTION, LAST_WORDS]);
  expect(await field.inputValue()).toBe('not sent yet');

  await app.platform.faults.cause({ machineOffline: true });
  await page.getByTestId('home-offline').waitFor();
  expect(await page.getByTestId('chat-send').isDisabled()).toBe(true);
  await app.platform.faults.cause({ machineOffline: false });
  await page.getByTestId('home-offline').waitFor({ state: 'detached' });

  if (name === 'phone') await page.getByTestId('open-drawer').click();
  await openAccount(page);
  await page.getByTestId('settings-account-logout').click();
  await answerDialog(page, 'Logout');
  await page.getByTestId('browser-oauth-entry').waitFor();
});

test('when the socket drops twice, no message is lost and none shows twice', async () => {
  const page = await app.open(PHONE);
  await signIn(page, app.platform.account);

  await send(page, QUESTION);
  await page.getByTestId('live-tail').getByText('1.', { exact: true }).waitFor();
  await app.platform.faults.cause({ drop: 'network' });
  await expectSettled(page, [QUESTION, LAST_WORDS]);

  const meanwhile = 'written without a connection';
  await app.platform.faults.cause({ drop: 'server' });
  await send(page, meanwhile);
  const all = [QUESTION, LAST_WORDS, meanwhile, 'I cannot answer that properly'];
  await expectSettled(page, all);
  await page.reload();
  await expectSettled(page, all);
});

test('a message waits while the agent works, and one that the machine refuses keeps its text', async () => {
  const page = await app.open(DESKTOP);
  const field = page.getByTestId('chat-composer');
  await signIn(page, app.platform.account);

  await send(page, 'essay');
  await page.getByTestId('live-tail').getByText('1.', { exact: true }).waitFor();
  await field.fill('and then this');
  await field.press('Enter');
  const queued = page.getByTestId('queued-messages-panel').getByText('and then this');
  await queued.waitFor();
  const sendNow = page.getByTestId(/^queued-steer-/);
  await app.platform.faults.cause({ machineOffline: true });
  await sendNow.waitFor({ state: 'detached' });
  await page.reload();
  await queued.waitFor();
  await app.platform.faults.cause({ machineOffline: false });
  await sendNow.waitFor();
  await page.getByTestId('chat-abort').click();
  await expectSettled(page, ['and then this', 'I cannot answer that properly']);

  const refusal = { answer: { to: 'queue-message', error: 'PERMANENT_VALIDATION: Too long' } };
  await app.platform.faults.cause(refusal);
  await send(page, 'never taken');
  await page.getByRole('dialog').getByText('Too long').waitFor();
  await inTranscript(page, 'never taken').waitFor();

  await page.reload();
  await page.getByTestId('message-failed').waitFor();
  expect(await field.inputValue()).toBe('');
  await inTranscript(page, 'never taken').hover();
  await page.getByTestId('user-message-resend').last().click();
  await page.getByTestId('message-failed').waitFor({ state: 'detached' });
  await expectSettled(page, ['never taken']);

  await app.platform.faults.cause(refusal);
  await send(page, 'never wanted');
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
  await inTranscript(page, 'never wanted').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await page.reload();
  await expectSettled(page, ['never taken']);
  expect(await inTranscript(page, 'never wanted').count()).toBe(0);
});

test('two messages arrive in the order in which they were written, also when the first is held up', async () => {
  const page = await app.open(DESKTOP);
  await signIn(page, app.platform.account);
  await app.platform.faults.cause({ answer: { to: 'reconnect-session', delayMs: 500 } });
  await page.getByTestId('chat-composer').pressSequentially('alpha\nomega\n');
  await inTranscript(page, 'I cannot answer that properly').nth(1).waitFor();
  await page.reload();
  await expectSettled(page, ['alpha', 'omega']);
  expect(await inTranscript(page, /^(alpha|omega)$/).allInnerTexts()).toEqual(['alpha', 'omega']);
});

test('a decision card is answered in words from the composer, and again when that fails', async () => {
  const page = await app.open(DESKTOP);
  await signIn(page, app.platform.account);
  await send(page, 'decide');
  await page.getByTestId('inline-choice-other-plant').click();
  await app.platform.faults.cause({ answer: { to: 'card-answer', error: 'Not now' } });
  await page.keyboard.type('Roses');
  await page.reload();
  await page.getByTestId('answering-capsule').waitFor();
  await page.getByTestId('chat-composer').press('Enter');

  await inTranscript(page, 'Not now').waitFor();
  await page.getByTestId('chat-list').getByRole('button', { name: 'Retry' }).click();
  await expectSettled(page, ['Replied: Roses', 'Not one of mine']);
  expect(await page.getByTestId(/^card-reply-text-/).innerText()).toBe('Roses');
  expect(await page.getByTestId('message-failed').count()).toBe(0);
});
