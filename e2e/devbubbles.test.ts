/** The developer pages that show bubbles, shared content, agents' interfaces and tool calls. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PHONE, startTestApp, type TestApp } from './support/app';
import { openHome, send } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const goTo = (page: Page, path: string) => page.goto(app.platform.url + path);
/** Only developers see what an address contains. */
const becomeDeveloper = (page: Page) =>
  page.evaluate(() => localStorage.setItem('default/local-settings', 's{"devModeEnabled":true}'));

test('screenshots come from a simulated machine, which no longer answers after the page was left', async () => {
  const page = await openHome(app);
  await goTo(page, '/dev/tool-image-thumbs?mode=wobba');
  const pictures = page.getByTestId('tool-image-thumbs-dev-wobba').getByTestId('chat-image').locator('img');
  const widths = () =>
    pictures.evaluateAll((images) => images.map((image) => (image as HTMLImageElement).naturalWidth));
  await expect.poll(widths).toEqual(Array(6).fill(1280));

  await shown(page, 'nav-header-back').click();
  await send(page, 'show me some code');
  await page.getByText('The same question, asked in four languages').first().waitFor();
});

test('of twelve large screenshots only those near the visible ones are mounted', async () => {
  const page = await app.open(PHONE, '/dev/tool-image-cap');
  await page.getByText('seeded svg', { exact: true }).waitFor();
  const strip = page.getByTestId('tool-image-strip');
  // Three fit a phone's width, and one is loaded on each side.
  await expect.poll(() => strip.locator('img').count()).toBe(4);

  await becomeDeveloper(page);
  await goTo(page, '/dev/tool-image-cap?base=http://localhost:1/');
  await page.getByText(/^error /).waitFor();
  expect(await page.getByTestId('chat-list').count()).toBe(0);
});

test("the page lists what agents' interfaces would send, and an address can load another interface", async () => {
  const page = await app.open(undefined, '/dev/inline-ui');
  const sent = page.getByTestId('inline-ui-sent').getByText(/^→ /);
  const planner = page.getByTestId('inline-ui-sample-a2ui-v1');
  const submit = () => planner.getByRole('button', { name: '提交扩容方案' }).click();
  await submit();
  await planner.getByRole('button', { name: '切换到 16 节点' }).click();
  await submit();
  await expect
    .poll(() => sent.allInnerTexts())
    .toEqual(['→ 按 8 节点（pro）生成扩容执行单', '→ 按 16 节点（pro）生成扩容执行单']);

  const dinner = page.getByTestId('inline-ui-sample-dinner');
  const warning = dinner.getByText('烤箱可能放不下');
  const more = dinner.getByRole('button', { name: /increase|more|\+/i });
  await more.click();
  await more.click();
  expect(await warning.count()).toBe(0);
  await more.click();
  await warning.waitFor();
  await dinner.getByText('分成两块烤').waitFor();

  const options = '<options>\n<option>Tea</option>\n</options>';
  const address = `/dev/inline-ui?md=${Buffer.from(options).toString('base64')}`;
  await goTo(page, address);
  await planner.waitFor();
  await becomeDeveloper(page);
  await goTo(page, address);
  await page.getByTestId('inline-ui-sample-custom').getByText('Tea').click();
  expect(await sent.allInnerTexts()).toEqual(['→ Tea']);
});

test('a bubble is as wide as its text, or as the column where an agent draws in it', async () => {
  const page = await app.open(PHONE, '/dev/bubble-layout');
  const widthOf = async (id: string) =>
    (await page.getByTestId(`bubble-layout-${id}`).boundingBox())?.width ?? 0;
  const [widget, json, short] = [
    await widthOf('widget'),
    await widthOf('widget-fence-in-json'),
    await widthOf('short'),
  ];
  expect([widget, json]).toEqual([304, 304]);
  expect(short).toBeLessThan(100);
  await page.getByText('把 value 换成自己的数字即可。').waitFor();
});

test('a forced theme ends when its page is left', async () => {
  const page = await app.open(undefined, '/dev/markdown-math?theme=dark');
  const theme = page.getByTestId('markdown-math-theme');
  await expect.poll(() => theme.innerText()).toBe('markdown math · dark');
  const background = () => page.evaluate(() => document.documentElement.className);
  expect(await background()).toContain('dark');
  await shown(page, 'nav-header-back').click();
  await expect.poll(background).not.toContain('dark');
});
