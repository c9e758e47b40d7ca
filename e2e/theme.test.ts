/** The theme page: a custom theme applies to the whole app, is stored, and can be exported as a file. */
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PHONE_BROWSER, startTestApp, type TestApp } from './support/app';
import { chatList, openHome } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app.close());

const press = (page: Page, testId: string) => shown(page, testId).click();
const colorOf = (page: Page, testId: string) =>
  shown(page, testId).evaluate((element) => getComputedStyle(element).backgroundColor);

async function openThemePage(window?: Parameters<typeof openHome>[1]): Promise<Page> {
  const page = await openHome(app, window);
  await page.goto(`${app.platform.url}/settings/theme`);
  await shown(page, 'screen-settings-theme').waitFor();
  return page;
}

async function chooseFile(page: Page, testId: string, name: string, content: Buffer | string) {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), press(page, testId)]);
  await chooser.setFiles({ name, mimeType: '', buffer: Buffer.from(content) });
}

test('each appearance has its own look in conversations, also after a reload', async () => {
  const page = await openThemePage();
  await press(page, 'theme-preset-sepia');
  await press(page, 'theme-chat-gradient');
  await press(page, 'theme-chat-to-swatch-f2f2f7');
  await press(page, 'theme-appearance-dark');
  await shown(page, 'theme-accent-hex').fill(' #FF8800 ');
  await press(page, 'theme-save');
  await shown(page, 'theme-save').waitFor({ state: 'detached' });
  await press(page, 'theme-background-swatch-000000');
  await press(page, 'theme-discard');
  expect(await shown(page, 'theme-background-hex').inputValue()).toBe('#211d18');

  await page.reload();
  expect(await colorOf(page, 'theme-appearance-dark')).toBe('rgb(255, 136, 0)');
  await press(page, 'settings-back-to-app');
  await chatList(page).waitFor();
  expect(await shown(page, 'chat-backdrop').count()).toBe(0);
  await page.goto(`${app.platform.url}/settings/theme`);
  await press(page, 'theme-appearance-light');
  await press(page, 'settings-back-to-app');
  await shown(page, 'chat-backdrop').waitFor();
});

test('a theme with a picture is exported, removed and imported again; an invalid file is refused', async () => {
  const page = await openThemePage();
  await chooseFile(
    page,
    'theme-chat-image',
    'sky.jpg',
    await readFile('local-platform/samples/Evening sky.jpg'),
  );
  await press(page, 'theme-chat-dim-60');
  const [download] = await Promise.all([page.waitForEvent('download'), press(page, 'theme-export-file')]);
  expect(download.suggestedFilename()).toBe('Custom.norvo-theme.json');
  const exported = await readFile(await download.path(), 'utf8');
  await page.getByText('OK', { exact: true }).click();
  await press(page, 'theme-reset');
  await shown(page, 'theme-chat-image-editor').waitFor({ state: 'detached' });

  await press(page, 'theme-import');
  const errors = shown(page, 'theme-import-errors');
  await chooseFile(page, 'theme-import-file', 'noise.json', '\u0000'.repeat(300_000));
  await errors.getByText('This is not the format of a theme').waitFor();
  await chooseFile(
    page,
    'theme-import-file',
    'broken.json',
    '{"id":"x","name":"X","dark":{"accent":"url(x)"}}',
  );
  await errors.getByText('dark.accent: A theme color').waitFor();
  await chooseFile(page, 'theme-import-file', 'mine.json', exported);
  await page.getByText('“Custom” was loaded.').waitFor();
  await press(page, 'theme-import-confirm');
  await shown(page, 'theme-chat-image-editor').waitFor();
  await press(page, 'theme-save');
  await press(page, 'settings-back-to-app');
  await shown(page, 'chat-backdrop').locator('img').waitFor();
});

test('a color can be picked by touch without scrolling the page, and black keeps the hue', async () => {
  const page = await openThemePage(PHONE_BROWSER);
  const scroll = () => shown(page, 'screen-settings-theme').evaluate((list) => list.scrollTop);
  const touch = await page.context().newCDPSession(page);
  const drag = async (testId: string, ...points: [number, number][]) => {
    const area = shown(page, testId);
    await area.scrollIntoViewIfNeeded();
    const { x, y, width, height } = (await area.boundingBox()) ?? expect.fail('no area');
    const before = await scroll();
    for (const [index, [across, down]] of points.entries()) {
      await touch.send('Input.dispatchTouchEvent', {
        type: index === 0 ? 'touchStart' : 'touchMove',
        touchPoints: [{ x: x + across * width, y: y + down * height }],
      });
    }
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    expect(await scroll()).toBe(before);
  };
  const color = () => shown(page, 'theme-accent-hex').inputValue();

  await press(page, 'theme-accent-swatch-dc2626');
  await press(page, 'theme-accent-open');
  await drag('theme-accent-picker-plane', [0.5, 0.5], [0.7, 0.8], [0.9, 1.4]);
  await expect.poll(color).toBe('#000000');
  await drag('theme-accent-picker-hue', [0.5, 0.5], [2 / 3, 0.5]);
  await drag('theme-accent-picker-plane', [0.5, 0.5], [1.2, -0.5]);
  await expect.poll(color).toMatch(/^#0[0-4]0[0-4]ff$/);
});
