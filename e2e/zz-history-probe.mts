
/*
 * Sends one message in a light desktop window and then in a dark phone window, opens the last file
 * search card, and saves pictures of the card and its full view. Both passes share one app.
 */
import { startTestApp, DESKTOP, PHONE } from './support/app';
import { openHome, chatList, send } from './support/chatList';
const app = await startTestApp();
for (const [name, w] of [['d', { ...DESKTOP, colorScheme: 'light' }], ['p', { ...PHONE, colorScheme: 'dark' }]] as const) {
const page = await openHome(app, w);
page.setDefaultTimeout(8000);
// A failed step is only logged, so the last picture shows where it stopped.
try {
await send(page, 'search beans');
await chatList(page).getByTestId('tool-step-trail').last().click();
const card = chatList(page).getByTestId('tool-view').filter({ hasText: 'Search Files' }).last();
await card.getByTestId('tool-header').click();
await page.waitForTimeout(500);
await page.screenshot({ path: `/tmp/history/${name}-card.png` });
await card.getByTestId('tool-full-view-open').click();
await page.waitForTimeout(1500);
} catch (e) { console.log(String(e).slice(0, 400)); }
await page.screenshot({ path: `/tmp/history/${name}-full.png` });
console.log(page.url());
}
await app.close();
process.exit(0);
