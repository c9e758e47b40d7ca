/*
 * Replaces the agent's scripted answer with two plugin links, one to a machine called "gone" and
 * one to the platform's own, and follows them under different faults. Each visit logs the time
 * until a dialog appears and the dialog's text, and saves a picture.
 */
import { test } from 'vitest';
import { pluginLinks } from '../local-platform/machine/agent/shows/pluginLinks';
import { signIn, startTestApp } from './support/app';
import { chatList, send } from './support/chatList';
test('x', async () => {
  const app = await startTestApp({ withLaptop: true });
  pluginLinks.run = async (steps) => {
    await steps.say(`[gone](norvo-host://plugin-action?machine=gone&plugin=a&action=b) [here](norvo-host://plugin-action?machine=${app.platform.machine.id}&plugin=a&action=b)`);
  };
  const page = await app.open();
  await signIn(page, app.platform.account);
  await chatList(page).waitFor();
  await send(page, 'what can plugins do?');
  const dialog = page.getByRole('alertdialog').or(page.getByRole('dialog')).filter({ visible: true });
  const go = async (name: string) => {
    const at = Date.now();
    await chatList(page).getByRole('link', { name }).click();
    // The link may already be covered by the dialog, so a second click that fails within a second
    // is ignored.
    await chatList(page).getByRole('link', { name }).click({ timeout: 1000 }).catch(() => {});
    await dialog.first().waitFor({ timeout: 40000 });
    console.log(name, Date.now() - at, (await dialog.count()), (await dialog.first().innerText()).replace(/\n/g, ' | '));
    await page.screenshot({ path: `/tmp/pl/${name}.png` });
    await page.keyboard.press('Escape');
    // Without this wait, the next visit could take the old dialog for its own.
    await dialog.first().waitFor({ state: 'detached' });
  };
  await go('gone');
  await go('here');
  // The 17 seconds fit within the 40 that a visit waits.
  app.platform.faults.cause({ answer: { to: 'plugin-rpc', delayMs: 17000 } });
  await go('here');
  app.platform.faults.cause({ answer: { to: 'plugin-rpc', body: 'rubbish' } });
  await go('here');
  app.platform.faults.cause({ machineOffline: true });
  await go('here');
  await app.close();
}, 200000);
