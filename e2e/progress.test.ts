import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('the progress of a persona opens at the waiting items, loads more, and narrows to a project', async () => {
  const page = await app.open(DESKTOP, '/dev/controls');
  const tab = page.getByTestId('wobba-progress');
  const count = (group: string) =>
    tab
      .getByTestId(`progress-group-${group}`)
      .getByTestId(/^progress-item-.*-toggle$/)
      .count();

  // Cards without a task come before the one that blocks the agent.
  await page.getByTestId('progress-view-waiting').click();
  const waiting = tab.getByTestId('progress-item-todo:lights');
  await expect
    .poll(async () => {
      const [list, item] = [await tab.boundingBox(), await waiting.boundingBox()];
      return list && item && Math.round(item.y - list.y);
    })
    .toBe(8);
  await waiting.getByText('Which lamps shall I order?', { exact: true }).waitFor();

  await page.getByTestId('progress-view-items').click();
  expect(await count('active')).toBe(6);
  await tab.getByText('2 more in progress').click();
  await tab.getByText('Show less').waitFor();
  expect(await count('active')).toBe(8);

  await tab.getByText('Done · 5').click();
  await tab.getByText('Show 3 earlier').click();
  await tab.getByText('Could not load. Tap to try again.').click();
  await expect.poll(() => count('done')).toBe(5);
  await tab.getByText('3 more finished threads').click();
  await tab.getByText('Look after the hedge').waitFor();

  await tab.getByTestId('progress-repos').click();
  await page.getByRole('radio', { name: 'shed (3)' }).click();
  await expect.poll(() => count('active')).toBe(2);
  expect(await tab.getByText('In progress · 8').count()).toBe(1);
  expect(await tab.getByTestId('progress-group-scheduled').count()).toBe(0);
});
