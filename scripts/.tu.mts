/*
 * Clicks from the icon rail through the settings to the quota top-up in a test app, and prints
 * console messages, requests for open_url and new pages.
 */
import { startTestApp, DESKTOP } from '/work/main/e2e/support/app';
async function main() {
const app = await startTestApp({ isOfficialCloud: true });
const page = await app.open(DESKTOP, '/desktop');
// The listeners come before the clicks, so that nothing these cause is missed.
page.on('console', l => console.log('C', l.text()));
page.on('request', r => r.url().includes('open_url') && console.log(r.url(), r.postData()));
page.context().on('page', p => console.log('PAGE', p.url()));
await page.getByTestId('icon-rail').getByTestId('open-settings').click();
await page.getByTestId('settings-quota-topup').filter({visible:true}).click();
await page.waitForTimeout(2500);
console.log(page.url(), await page.evaluate(() => JSON.stringify([process.env, Object.keys(localStorage)])));
await app.close(); process.exit(0);
}
main();
