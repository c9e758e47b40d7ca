/** The clocks of this device, of the server and of the machines may disagree, or be set during use. */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { signIn, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { answerRequest, shown } from './support/page';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

/** Loads the page again on a device whose clock is ahead by this much, or behind. */
async function setClock(page: Page, aheadMs: number): Promise<void> {
  await page.addInitScript(`{
    const RealDate = (window.RealDate ??= Date);
    window.Date = class extends RealDate {
      constructor(...parts) {
        super(...(parts.length > 0 ? parts : [Date.now()]));
      }
      static now() {
        return RealDate.now() + ${aheadMs};
      }
    };
  }`);
  await page.reload();
}

const said = (page: Page, text: string) => chatList(page).getByText(text).last().waitFor();

test.each([
  ['the device is a day behind', -DAY, 0],
  ['the device is two minutes ahead', 2 * MINUTE, 0],
  ['the device is an hour ahead', HOUR, 0],
  ['the machine is an hour behind', 0, -HOUR],
])('agents get their answers while the clock of %s', async (_case, aheadMs, clockOffsetMs) => {
  await app.platform.faults.cause({ machineCondition: { clockOffsetMs } });
  const page = await app.open();
  await setClock(page, aheadMs);
  await signIn(page, app.platform.account);

  await send(page, 'choose with me');
  const question = shown(page, 'user-question');
  await question.getByRole('radio', { name: 'Beans' }).click();
  await question.getByRole('button', { name: 'Send' }).click();
  await said(page, 'The sunny bed goes to: Beans.');

  await send(page, 'a PIN, please');
  await shown(page, 'secret-prompt-input').fill('1234');
  await shown(page, 'secret-prompt-submit').click();
  await said(page, '••••');

  await send(page, 'unlock the greenhouse');
  await shown(page, /^interaction-link-/).click();
  await answerRequest(shown(page, 'decision-answer-confirm'));
  await said(page, 'The door is open.');
});

test('a clock that was months ahead for a moment ends no sign-in', async () => {
  const page = await openHome(app);
  await shown(page, 'chat-composer').fill('Half a thought');
  await setClock(page, 61 * DAY);
  await chatList(page).waitFor();
  await setClock(page, 0);
  await chatList(page).waitFor();
  await expect.poll(() => shown(page, 'chat-composer').inputValue()).toBe('Half a thought');
});
