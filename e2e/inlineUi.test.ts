import type { BrowserContextOptions, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { surface } from '../local-platform/machine/agent/shows/surface';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
  const page = await openHome(app);
  await send(page, 'panel, fast');
  await settledPanel(page).waitFor();
});
afterAll(() => app?.close());

/** Excludes a panel that is still being streamed. */
const settledPanel = (page: Page) => page.getByTestId('agent-bubble').getByTestId('inline-ui');

async function openPanel(window: BrowserContextOptions) {
  const page = await openHome(app, window);
  const panel = settledPanel(page);
  const beds = panel.getByRole('slider', { name: 'Beds' });
  await beds.scrollIntoViewIfNeeded();
  const title = () => panel.getByRole('heading').textContent();
  return { page, panel, beds, title };
}

test('a panel works with keyboard and mouse, and sends its answer only when its button is pressed', async () => {
  const { page, panel, beds, title } = await openPanel(DESKTOP);
  const sentBefore = await page.getByTestId('user-bubble').count();
  await beds.focus();
  await page.keyboard.press('ArrowRight');
  expect(await title()).toBe('Your garden, 7 beds');

  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Space');
  expect(await panel.getByRole('checkbox', { name: 'Tomatoes' }).isChecked()).toBe(false);

  const { x = 0, y = 0, width = 0, height = 0 } = (await beds.boundingBox()) ?? {};
  await page.mouse.move(x + width / 2, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + width, y + height, { steps: 4 });
  await page.mouse.up();
  expect(await title()).toBe('Your garden, 12 beds');

  const rows = panel.getByRole('row');
  const firstRow = () => rows.nth(1).innerText();
  await panel.getByRole('button', { name: 'Plant' }).click();
  expect(await firstRow()).toMatch(/^Beans/);
  // The header row, and the rows that cost more than half of the budget.
  const filled = (rows: Element[]) =>
    rows.filter((row) => getComputedStyle(row).backgroundColor !== 'rgba(0, 0, 0, 0)').length;
  expect(await rows.evaluateAll(filled)).toBe(3);
  expect(await page.getByTestId('user-bubble').count()).toBe(sentBefore);

  const plan = panel.getByRole('button', { name: 'Plan it like this' });
  // Only focus from the keyboard has a ring.
  await page.keyboard.press('Tab');
  await plan.focus();
  expect(await plan.evaluate((element) => getComputedStyle(element).outline)).toContain('solid 2px');
  await page.keyboard.press('Enter');
  const answer = page.getByTestId('user-bubble').getByText('Plan my garden: 12 beds with beans, for 240 €.');
  await answer.waitFor();
});

test('a finger moves a slider sideways, and scrolls past it without changing it', async () => {
  const { page, beds, title } = await openPanel(PHONE);
  // The list can then scroll in both directions.
  await beds.evaluate((slider) => slider.scrollIntoView({ block: 'center' }));
  const drag = await finger(page);
  const place = async () => {
    const { x = 0, y = 0, width = 0, height = 0 } = (await beds.boundingBox()) ?? {};
    return { x: x + width * 0.4, y: y + height / 2, width };
  };

  const { x, y, width } = await place();
  await drag({ x, y }, { x: x + width, y: y + 8 });
  expect(await title()).toBe('Your garden, 12 beds');

  const scrollTop = () => chatList(page).evaluate((list) => list.scrollTop);
  const before = await scrollTop();
  await drag({ x, y }, { x, y: y - 120 });
  await expect.poll(scrollTop).toBeGreaterThan(before);
  await expect.poll(title).toBe('Your garden, 12 beds');
});

test('what the user does in a reply that is being written stays once it is complete', async () => {
  const fence = (language: string, content: string) => `\`\`\`${language}\n${content}\n\`\`\``;
  const guest = fence(
    'ui',
    JSON.stringify([
      { type: 'input', label: 'Guest', bind: 'guest' },
      { type: 'button', label: 'Invite', message: 'Invite {guest}' },
    ]),
  );
  const components = [
    { id: 'root', component: 'Column', children: ['tabs', 'table'] },
    {
      id: 'tabs',
      component: 'Tabs',
      tabs: [
        { title: 'Day', child: 'day' },
        { title: 'Week', child: 'week' },
      ],
    },
    { id: 'day', component: 'Text', text: 'One day' },
    { id: 'week', component: 'Text', text: 'Seven days' },
    { id: 'table', component: 'DataTable', columns: ['Fruit'], rows: [['Pear'], ['Apple']] },
  ];
  const created = { version: '1.0', createSurface: { surfaceId: 'stay', components } };
  const drawn = [guest, guest, fence('a2ui', JSON.stringify(created)), fence('html-widget', '<input>')];
  const written = drawn.join('\n\n');
  let finish = () => {};
  const isFinished = new Promise<void>((resolve) => {
    finish = resolve;
  });
  vi.spyOn(surface, 'run').mockImplementationOnce((steps) => {
    steps.pace = { everyMs: 0, chars: written.length };
    vi.spyOn(steps, 'wait').mockResolvedValueOnce().mockReturnValue(isFinished);
    return steps.say(`${written}\n\nThat is all.`);
  });
  const page = await openHome(app);
  await send(page, 'surface');
  const reply = chatList(page);
  const guests = reply.getByLabel('Guest');
  await reply.getByText('Generating…').waitFor();
  await reply.getByRole('tab', { name: 'Week' }).click();
  await reply.getByRole('columnheader', { name: 'Fruit' }).getByRole('button').click();
  await guests.first().fill('Ann');
  await guests.last().fill('Bob');

  finish();
  await reply.getByTestId('html-widget').locator('iframe').waitFor();
  await reply.getByText('Seven days').waitFor();
  await reply.getByRole('columnheader', { name: 'Fruit ↑' }).waitFor();
  expect(await guests.evaluateAll((fields: HTMLInputElement[]) => fields.map(({ value }) => value))).toEqual([
    'Ann',
    'Bob',
  ]);
  expect(await guests.last().evaluate((field) => field === document.activeElement)).toBe(true);

  const asksBeforeReload = () =>
    page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })));
  await reply.getByRole('button', { name: 'Invite' }).first().click();
  expect(await asksBeforeReload()).toBe(true);
  await reply.getByRole('button', { name: 'Invite' }).last().click();
  expect(await asksBeforeReload()).toBe(false);
});

type Point = { x: number; y: number };

async function finger(page: Page) {
  const screen = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Point[]) =>
    screen.send('Input.dispatchTouchEvent', { type, touchPoints });
  return async (from: Point, to: Point) => {
    await touch('touchStart', from);
    for (const share of [0.2, 0.4, 0.6, 0.8, 1]) {
      await touch('touchMove', {
        x: from.x + (to.x - from.x) * share,
        y: from.y + (to.y - from.y) * share,
      });
    }
    await touch('touchEnd');
  };
}
