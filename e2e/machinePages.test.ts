/** The settings of a machine: its archive, its tools, its hooks and its disk. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLaptop: true });
});
afterAll(() => app?.close());

const open = (page: Page, path: string) => page.goto(`${app.platform.url}/settings/${path}`);
const answer = (page: Page, button: string) =>
  page.getByRole('dialog').or(page.getByRole('alertdialog')).getByRole('button', { name: button }).click();

test('archived conversations are found, restored and deleted, also a whole project at once', async () => {
  const page = await openHome(app, PHONE);
  await send(page, 'archive what is old');
  await chatList(page).getByText('Four conversations are in the archive now').waitFor();
  await open(page, 'archived-threads');
  const rows = shown(page, /^archived-thread-(?!delete|unarchive)/);
  const row = (name: string) => rows.filter({ hasText: name });
  await expect.poll(() => rows.count()).toBe(4);

  const secondTab = await page.context().newPage();
  await open(secondTab, 'archived-threads');
  await secondTab.getByText('cold frame').waitFor();
  await row('cold frame').getByText('Unarchive').click();
  await row('cold frame').waitFor({ state: 'detached' });
  await row('watering script').getByRole('button', { name: 'Delete' }).click();
  await answer(page, 'Delete');
  await row('watering script').waitFor({ state: 'detached' });
  await secondTab.getByText('cold frame').waitFor({ state: 'detached' });
  await secondTab.getByText('watering script').waitFor({ state: 'detached' });

  await shown(page, 'archived-threads-search').fill('BEDS');
  await expect.poll(() => rows.count()).toBe(1);
  await shown(page, 'archived-group-menu-~/garden').click();
  await page.getByText('Delete everything in this project').click();
  await page.getByText('all 1 archived conversation in "garden"').waitFor();
  await answer(page, 'Delete');
  await page.getByText('No matching conversations').waitFor();
  await shown(page, 'archived-threads-search').fill('');
  await page.reload();
  await row('Order seeds').waitFor();
  expect(await rows.count()).toBe(1);
});

test('an MCP server is added, reaches the conversations, and is removed from its own machine alone', async () => {
  const page = await openHome(app, DESKTOP);
  await open(page, 'mcp');
  const pills = shown(page, 'mcp-machine');
  const laptop = pills.filter({ hasText: 'travel-laptop' });
  const desk = pills.filter({ hasNotText: 'travel-laptop' });
  await desk.click();
  await shown(page, 'mcp-add').click();
  await shown(page, 'mcp-name').fill('Seed Shop');
  await shown(page, 'mcp-command').fill('seed-shop');
  await shown(page, 'mcp-env').fill('TOKEN=secret');
  await shown(page, 'mcp-save').click();
  const server = shown(page, 'mcp-server-seed-shop');
  await server.getByText('3 tools · Connected').waitFor();
  await shown(page, 'mcp-toggle-seed-shop').click();
  await server.getByText('3 tools · Disconnected').waitFor();
  await shown(page, 'mcp-toggle-weather').click();

  // Until the laptop has answered, the other machine's servers must not be pressable under the laptop's name. The
  // reload after the last change may use up the first delayed answer.
  await app.platform.faults.cause({ answer: { to: 'list-mcp-servers', delayMs: 1500, times: 4 } });
  await laptop.click();
  expect(await shown(page, /^mcp-server-/).count()).toBe(0);
  await shown(page, 'mcp-delete-clock').click();
  await answer(page, 'Delete');
  await shown(page, 'mcp-server-clock').waitFor({ state: 'detached' });
  await desk.click();
  await shown(page, 'mcp-server-clock').waitFor();

  await page.goto(`${app.platform.url}/session/empty-conversation`);
  const conversation = page.getByTestId('conversation-empty-conversation');
  await conversation.getByTestId('chat-composer').fill('tell me your setup');
  await conversation.getByTestId('chat-send').click();
  await conversation.getByText('MCP servers: World clock, Weather station').waitFor();
});

test('a full disk leads to its clean-up, after which the warning is gone', async () => {
  const page = await openHome(app, DESKTOP);
  await send(page, 'fill the disk');
  await page.getByText('Storage settings').click();
  await shown(page, 'storage-disk-pressure').waitFor();
  await shown(page, 'storage-clean-button').click();
  await answer(page, 'Clean safely');
  await page.getByText('Cleanup complete').waitFor();
  await answer(page, 'OK');
  await shown(page, 'storage-disk-pressure').waitFor({ state: 'detached' });
  await shown(page, 'storage-summary').getByText('0 KiB', { exact: true }).waitFor();

  await shown(page, 'storage-legacy-reclaim-button').click();
  await answer(page, 'Reclaim verified data');
  await page.getByText('Reclaim complete').waitFor();
  await answer(page, 'OK');
  await shown(page, 'storage-legacy').getByText('0 KiB', { exact: true }).waitFor();
  expect(await shown(page, 'storage-legacy-reclaim-button').isDisabled()).toBe(true);
});

test('the cache of this device is measured and cleared, without what the system manages', async () => {
  const page = await openHome(app, PHONE);
  await page.evaluate(async () => {
    const root = await navigator.storage.getDirectory();
    const cached = await root.getDirectoryHandle('session-files', { create: true });
    for (const [folder, name, kib] of [
      [cached, 'a file', 300],
      [root, 'leftover.jpg', 20],
      [root, '.system', 8],
    ] as const) {
      const stream = await (await folder.getFileHandle(name, { create: true })).createWritable();
      await stream.write(new Uint8Array(kib * 1024));
      await stream.close();
    }
  });
  await open(page, 'storage');
  const total = shown(page, 'storage-device-cache-total');
  await total.getByText('328 KiB').waitFor();
  await shown(page, 'storage-device-clear-button').click();
  await answer(page, 'Clear');
  await page.getByText('Freed 320 KiB.').waitFor();
  await answer(page, 'OK');
  await total.getByText('8 KiB').waitFor();
  expect(await shown(page, /^storage-device-bucket-/).count()).toBe(1);
});

test('hook points show their plugins, and a machine that is off can be tried again', async () => {
  const page = await openHome(app, DESKTOP);
  await app.platform.faults.cause({ answer: { to: 'list-hook-points', error: 'Out of reach' } });
  await open(page, 'hooks');
  await shown(page, 'hooks-error').getByRole('button', { name: 'Reload' }).click();
  const plugin = shown(page, 'hook-point-PreToolUse').getByTestId('hook-declaration-frost-guard');
  await plugin.getByText('Plugin disabled').waitFor();
  expect(await shown(page, 'hooks-error').count()).toBe(0);
});
