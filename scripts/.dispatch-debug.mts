/*
 * Sends two messages while a long answer is still streaming, and prints after each pause which
 * messages are queued and which have become bubbles in the chat.
 */
import { startTestApp } from '../e2e/support/app';
import { chatList, openHome, send } from '../e2e/support/chatList';
const app = await startTestApp();
const page = await openHome(app);
const field = page.getByTestId('chat-composer').filter({ visible: true });
await send(page, 'essay 1500');
// The first list number in the live text shows that the answer has begun.
await page.getByTestId('live-tail').getByText('1.', { exact: true }).waitFor();
const t0 = Date.now();
for (const text of ['to edit', 'to steer']) {
  await field.fill(text);
  await field.press('Enter');
  for (let i = 0; i < 12; i++) {
    await page.waitForTimeout(150);
    console.log(Date.now() - t0, text, await page.getByTestId(/^queued-message-/).allInnerTexts(), await chatList(page).getByTestId('user-bubble').allInnerTexts());
  }
}
await app.close();
process.exit(0);
