/** The developer pages that show personas, their progress and the todo list over made-up data. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('personas show what they do, and the real ones are back once the page is left', async () => {
  const page = await openHome(app);
  const goTo = (path: string) => page.goto(app.platform.url + path);

  await goTo('/dev/wobba-drawer-unread?read=wx');
  const drawer = page.getByTestId('wobba-drawer-unread-dev');
  const face = (name: string) =>
    drawer
      .getByTestId(/^sidebar-row-dev-main-/)
      .filter({ hasText: name })
      .getByRole('img')
      .first();
  await expect.poll(() => face('微信').getAttribute('aria-label')).toBe('Waiting');
  await expect.poll(() => face('日程').getAttribute('aria-label')).toBe('Idle');
  await drawer.getByTestId('wobba-unread-dev-mail').waitFor();
  expect(await drawer.getByTestId('wobba-unread-dev-wx').count()).toBe(0);

  await shown(page, 'nav-header-back').click();
  await page.getByTestId('sidebar-row-pip-main').waitFor();
  expect(await page.getByTestId(/^sidebar-row-dev-/).count()).toBe(0);

  const states = () =>
    page
      .getByTestId(/^dev-row-/)
      .evaluateAll((rows) => rows.map((row) => row.getAttribute('data-state')).join(' '));
  await goTo('/dev/wobba-list-working');
  await expect.poll(states).toBe('working working waiting idle');
  await goTo('/dev/wobba-list-working?phase=done');
  await expect.poll(states).toBe('waiting waiting waiting idle');
  expect(await page.getByTestId('dev-badge-dev-d').innerText()).toBe('');

  await goTo('/dev/wobba-mascot');
  await page.getByTestId('state-waiting').click();
  await page.getByTestId('toggle-still').click();
  await page.getByText('state=waiting static=true osReduceMotion=true').waitFor();
});

test('progress shows deadlines and leads to waiting items, and the todo list can be filled and shuffled', async () => {
  const page = await openHome(app);
  const goTo = (path: string) => page.goto(app.platform.url + path);

  await goTo('/dev/progress-deadline');
  const deadlines = page.getByTestId('dev-progress-deadline');
  // The task and its thread both show it.
  await expect.poll(() => deadlines.getByText('3h05m overdue').count()).toBe(2);
  // Of the minutes left, the task rounds down and the thread up.
  expect(await deadlines.getByText(/^4[67]m left$/).count()).toBe(2);

  await goTo('/dev/progress-groups?expand=1');
  const groups = page.getByTestId('dev-progress-groups');
  await groups.getByText('灰度先放 5% 还是 20% 的用户？').waitFor();
  await groups.getByText('并行加载首屏请求').waitFor();
  await groups.getByText('Done · 95').waitFor();
  await groups.getByText('362 more finished threads').waitFor();

  await goTo('/dev/progress-repo-filter');
  await page.getByTestId('progress-repos').click();
  expect(await page.getByRole('radio').count()).toBe(9);

  await goTo('/dev/todo-demo');
  const titles = () => page.getByTestId('todo-open').allInnerTexts();
  const add = page.getByRole('button', { name: 'Add', exact: true });
  await add.click();
  await page.getByTestId('todo-demo-text').fill('Water the beans');
  await add.click();
  await add.click();
  expect(await titles()).toEqual(['Water the beans', 'Water the beans', '']);
  await page.getByRole('button', { name: 'Shuffle' }).click();
  expect((await titles()).sort()).toEqual(['', 'Water the beans', 'Water the beans']);
});
