import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('the progress of a persona shows all that is in progress on request, and narrows to a project', async () => {
  const page = await app.open(DESKTOP, '/dev/progress-repo-filter');
  const active = page.getByTestId('progress-group-active');
  const count = () => active.getByTestId(/^progress-item-.*-toggle$/).count();
  await page.getByText('4 more in progress').click();
  await page.getByText('Show less').waitFor();
  expect(await count()).toBe(10);

  await page.getByTestId('progress-repos').click();
  await page.getByRole('radio', { name: 'site (2)' }).click();
  await expect.poll(count).toBe(1);
  expect(await page.getByText('In progress · 10').count()).toBe(1);
});
