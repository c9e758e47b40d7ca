/** The usage page: a year of one computer, nothing on another, and a computer that is off. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLaptop: true });
});
afterAll(() => app?.close());

test('usage grows with what the agent does, for each computer by itself', async () => {
  const page = await openHome(app, DESKTOP);
  await send(page, 'use up tokens');
  await chatList(page).getByText('I called my model 40 times').waitFor();
  await page.getByTestId('open-settings').click();
  await shown(page, 'settings-nav-usage').click();

  const machines = shown(page, /^usage-machine-/);
  const laptop = machines.filter({ hasText: 'travel-laptop' });
  const desk = machines.filter({ hasNotText: 'travel-laptop' });
  await desk.click();
  await shown(page, 'local-usage-period-today').click();
  await shown(page, 'usage-account-summary').getByText('41', { exact: true }).waitFor();
  await shown(page, 'usage-by-profile').getByText('Stand-in', { exact: true }).waitFor();
  await shown(page, 'local-usage-period-30days').click();
  await shown(page, 'usage-by-session').waitFor();
  expect(await shown(page, 'usage-by-session').getByRole('progressbar').count()).toBe(8);

  await laptop.click();
  await shown(page, 'usage-empty-local').getByText('travel-laptop · Last 30 days').waitFor();
  await app.platform.switchLaptop(false);
  await shown(page, 'local-usage-period-today').click();
  // Its usage is unknown, which is not the same as no usage.
  await shown(page, 'load-error').waitFor();
  expect(await shown(page, 'usage-empty-local').count()).toBe(0);
  await app.platform.switchLaptop(true);
  await shown(page, 'usage-empty-local').waitFor();
});
