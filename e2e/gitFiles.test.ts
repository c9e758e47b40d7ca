/** The files of a conversation's working folder: the changes that git reports, and their content. */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openHome, send } from './support/chatList';
import { showDocument, shown } from './support/page';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

const screen = (page: Page) => page.getByTestId('screen-session-files');
const row = (page: Page, name: string) => screen(page).getByTestId('files-row').filter({ hasText: name });
const preview = (page: Page) => page.getByTestId('file-preview-page');

test('changed files are listed, read, and paged through within their section', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/session/empty-conversation`);
  const button = page.getByTestId('composer-git-files');
  await button.getByText('+7').waitFor();
  await button.click();

  await screen(page).getByText('3 staged • 6 unstaged').waitFor();
  expect(await row(page, 'watering.md').allInnerTexts()).toEqual([
    expect.stringContaining('notes • +1 -1'),
    expect.stringContaining('notes • +3 -1'),
  ]);
  await row(page, '种植日历.csv').click();
  await preview(page).getByText('+六月,羽衣甘蓝').waitFor();
  await preview(page).getByText('File', { exact: true }).click();
  await preview(page).getByText('三月,番茄').waitFor();

  await page.getByText('2 of 6').waitFor();
  await page.getByTestId('file-pager-next').click();
  await preview(page).getByText('+2. Coffee grounds').waitFor();
  await page.getByTestId('file-pager-next').click();
  // This file was deleted from the folder.
  await preview(page).getByText('-The old fence leans towards the road.').waitFor();
  expect(await preview(page).getByText('File', { exact: true }).count()).toBe(0);

  await page.goBack();
  // The file was staged and then changed again. Each section shows its own changes.
  await row(page, 'watering.md').first().click();
  await preview(page).getByText('+In the morning, before the sun is high.').waitFor();
  await page.getByTestId('file-pager-next').click();
  await preview(page).getByText('+export const FROST_BELOW = 4;').waitFor();
});

test('a search finds any file of the folder', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/session/clover-watering/files`);
  await screen(page).getByText('../data').first().waitFor();
  await page.getByTestId('files-search').fill('compst');
  await screen(page).getByText('Search Results (1)').waitFor();
  await row(page, "Grandma's compost.md").click();
  await preview(page).getByText('+2. Coffee grounds').waitFor();
  await page.goBack();
  await page.getByTestId('files-search').fill('nothing like it');
  await screen(page).getByText('No files found').waitFor();

  await page.goto(`${app.platform.url}/session/empty-conversation/files`);
  await page.getByTestId('files-search').fill('notes');
  await row(page, 'notes/').filter({ hasText: 'Project root' }).click();
  await preview(page).getByTestId('files-row').filter({ hasText: 'soil.md' }).click();
  await shown(page, 'file-preview-page').getByText('The south bed dries out first.').waitFor();
});

test('files that are hard to show: of an unknown kind, written to all the time, or too large', async () => {
  const write = (path: string, text: string) =>
    app.platform.machine.call({
      scope: 'empty-conversation',
      method: 'writeFile',
      params: { path, content: Buffer.from(text).toString('base64') },
    });
  await write('Makefile', 'all: beds\n');
  const page = await openHome(app);
  const open = (path: string) =>
    page.goto(
      `${app.platform.url}/session/empty-conversation/file?path=${Buffer.from(path).toString('base64url')}`,
    );
  await open('Makefile');
  await preview(page).getByText('all: beds').waitFor();

  await write('rain.log', 'Monday: none\n');
  let changes = 2;
  await page.route('**/v1/relay/*', async (route) => {
    if (changes > 0) await write('rain.log', `Tuesday: some\n${'!'.repeat(changes)}`);
    changes -= 1;
    await route.continue();
  });
  await open('rain.log');
  await preview(page).getByText('Tuesday: some').waitFor();

  await write('weather.txt', 'Sun and rain\n'.repeat(550_000));
  await open('weather.txt');
  await preview(page).getByText('Use Download to open it.').waitFor();
  const download = page.waitForEvent('download');
  await preview(page).getByTestId('file-save').click();
  expect((await download).suggestedFilename()).toBe('weather.txt');
});

test('a long file mounts only what is on screen, down to its end, and fills its panel again after that had no room', async () => {
  const lines = Array.from({ length: 40_000 }, (_, index) => `Bed ${index + 1} is dry`).join('\n');
  const params = { path: 'beds.txt', content: Buffer.from(lines).toString('base64') };
  await app.platform.machine.call({ scope: 'empty-conversation', method: 'writeFile', params });
  const page = await openHome(app);
  const path = Buffer.from('beds.txt').toString('base64url');
  await page.goto(`${app.platform.url}/session/empty-conversation/file?path=${path}`);
  const list = page.getByTestId('file-source-viewport');
  await list.getByText('Bed 1 is dry').waitFor();
  await list.hover();
  const last = list.getByText('Bed 40000 is dry');
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, 2_000_000);
      return last.isVisible();
    })
    .toBe(true);
  expect((await list.innerText()).length).toBeLessThan(lines.length / 10);

  const width = async () => (await last.boundingBox())?.width ?? 0;
  const before = await width();
  const setWidth = (wanted: string) =>
    list.evaluate((element, value) => {
      element.style.width = value;
    }, wanted);
  await setWidth('4px');
  await expect.poll(width).toBeLessThan(100);
  await setWidth('');
  await expect.poll(width).toBe(before);
});

test('after a turn of the agent, the composer counts the changed lines again', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/session/empty-conversation`);
  const added = page.getByTestId('composer-git-files').getByText('+7');
  await added.waitFor();
  const params = { path: 'notes/watering.md', content: 'Never at noon.\n'.repeat(20) };
  await app.platform.machine.call({ scope: 'empty-conversation', method: 'writeFile', params });
  await send(page, 'hello');
  await added.waitFor({ state: 'detached' });
});

test("a computer that is off isn't shown as a folder without a repository", async () => {
  await app.platform.switchLaptop(true);
  const page = await openHome(app);
  // The sidebar lists another computer, so the app knows nothing of the conversation yet.
  const readme = Buffer.from('README.md').toString('base64url');
  await page.goto(`${app.platform.url}/session/laptop-welcome/file?path=${readme}`);
  await preview(page).getByText('Pictures of the journeys').waitFor();
  await page.goto(`${app.platform.url}/session/laptop-welcome/files`);
  await screen(page).getByText('Not a git repository').waitFor();
  await app.platform.switchLaptop(false);
  await page.reload();
  await screen(page).getByText("Can't reach that computer right now").waitFor();
  await app.platform.switchLaptop(true);
  await screen(page).getByText('Not a git repository').waitFor();

  // What was read before stays on a page that the user comes back to.
  await app.platform.switchLaptop(false);
  await showDocument(page, 'hidden');
  await showDocument(page, 'visible');
  await screen(page).getByText("Can't reach that computer right now").waitFor();
  expect(await screen(page).getByText('Not a git repository').isVisible()).toBe(true);
});

test('on the computer where a file lies, it is shown in its folder', async () => {
  const page = await app.open(undefined, '/desktop');
  await page.goto(`${app.platform.desktopUrl}&link=norvo://session/empty-conversation`);
  await page.getByTestId('composer-git-files').click();
  await row(page, "Grandma's compost.md").click();
  await preview(page).getByText('+2. Coffee grounds').waitFor();
  const revealed = page.waitForRequest((request) => request.url().includes('/commands/reveal_in_folder?'));
  await page.getByTestId('file-reveal-in-folder').click();
  expect((await revealed).postDataJSON().args.path).toMatch(/^\/.*\/notes\/Grandma's compost\.md$/);
});
