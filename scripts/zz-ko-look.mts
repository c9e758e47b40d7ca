/*
 * Walks through the app in Korean on a phone-sized page, saving a screenshot after sign-in and
 * after each command-line step. The first character of a step picks the action: `/` opens an
 * address, `#` clicks a test id, `=` clicks a text, `>` sends a message and `~` turns the wheel.
 */
import { mkdir } from 'node:fs/promises';
import { PHONE, signIn, startTestApp } from '/work/main/e2e/support/app';
import { send } from '/work/main/e2e/support/chatList';
const out = '/work/main/dist/look/ko/walk'; await mkdir(out, { recursive: true });
const app = await startTestApp();
const page = await app.open({ ...PHONE, deviceScaleFactor: 1, locale: 'ko-KR' });
const shot = async (name: string, full = false) => { await page.waitForTimeout(1500); await page.screenshot({ path: `${out}/${name}.png` }); };
await page.waitForTimeout(1500);
await shot('00-signin');
await signIn(page, app.platform.account);
await page.waitForTimeout(3000);
await shot('01-home');
const steps = process.argv.slice(2);
/**
 * 00 and 01 are taken by the shots above.
 */
let i = 2;
for (const step of steps) {
  const name = String(i++).padStart(2, '0');
  try {
    if (step.startsWith('/')) await page.goto(app.platform.url + step);
    else if (step.startsWith('#')) await page.getByTestId(step.slice(1)).last().click({ timeout: 4000 });
    else if (step.startsWith('=')) await page.getByText(step.slice(1)).last().click({ timeout: 4000 });
    else if (step.startsWith('>')) { await send(page, step.slice(1)); await page.waitForTimeout(6000); }
    else if (step.startsWith('~')) await page.mouse.move(195, 500).then(() => page.mouse.wheel(0, Number(step.slice(1))));
  } catch (e) { console.log('step failed', step, String(e).slice(0, 200)); }
  // A failed step is only logged and still gets its shot, so numbers match the arguments: `#menu`
  // as the first gives `02-_menu.png`.
  await shot(`${name}-${step.replace(/\W+/g, '_').slice(0, 30)}`);
}
await app.close(); process.exit(0);
