/*
 * Opens the scheduled tasks settings with task=nothing in a test app and prints the address shown
 * after four seconds.
 */
import { startTestApp, DESKTOP } from '../e2e/support/app';
import { openHome } from '../e2e/support/chatList';
const app = await startTestApp();
const desk = await openHome(app, DESKTOP);
desk.on('console', (m) => { if (m.text().includes('closeOnce')) console.log(m.text()); });
await desk.goto(`${app.platform.url}/settings/scheduled-tasks?task=nothing`);
await desk.waitForTimeout(4000);
console.log(desk.url());
await app.close(); process.exit(0);
