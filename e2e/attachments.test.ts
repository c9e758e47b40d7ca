/**
 * Images and files of a message: how they are pasted, dropped and picked, reach the machine, and show when they fail.
 */
import { fileURLToPath } from 'node:url';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { chatList, openHome } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

const pills = (page: Page) => shown(page, /^composer-attachment-[0-9a-f]{8}/);

/** Dispatches the event with which a browser pastes or drops files of these names. Images are 3000 pixels wide. */
function bring(page: Page, how: 'paste' | 'drop', ...names: string[]): Promise<void> {
  return shown(page, 'chat-composer').evaluate(
    async (field, [event, files]) => {
      const carried = new DataTransfer();
      for (const name of files) {
        const canvas = Object.assign(document.createElement('canvas'), { width: 3000, height: 1500 });
        canvas.getContext('2d')?.fillRect(0, 0, 1500, 1500);
        const image = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
        const isImage = name.endsWith('.png');
        const content = isImage && image ? image : 'Sow the beans in May.';
        carried.items.add(new File([content], name, { type: isImage ? 'image/png' : 'text/plain' }));
      }
      const options = { bubbles: true, cancelable: true };
      field.dispatchEvent(
        event === 'paste'
          ? new ClipboardEvent('paste', { ...options, clipboardData: carried })
          : new DragEvent('drop', { ...options, dataTransfer: carried }),
      );
    },
    [how, names] as const,
  );
}

test('a pasted image and a dropped file reach the agent, also after a reload', async () => {
  const page = await openHome(app);
  await bring(page, 'paste', 'image.png');
  await pills(page)
    .getByText(/\.jpg$/)
    .waitFor();
  await bring(page, 'drop', 'garden.txt');
  await pills(page).getByText('garden.txt').waitFor();
  await expect.poll(() => shown(page, 'chat-send').isEnabled()).toBe(true);
  await page.reload();
  await pills(page).getByText('garden.txt').waitFor();
  await shown(page, 'chat-send').click();
  await chatList(page).getByText('an image to look at (image/jpeg').waitFor();
  await chatList(page).getByText('(21 B)').waitFor();
  expect(await pills(page).count()).toBe(0);
});

test('a message with a picture and a file waits for its computer as it is, also after a reload', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/session/empty-conversation`);
  await bring(page, 'paste', 'image.png');
  await bring(page, 'drop', 'garden.txt');
  await expect.poll(() => pills(page).count()).toBe(2);
  await expect.poll(() => shown(page, 'chat-send').isEnabled()).toBe(true);
  await app.platform.faults.cause({ machineOffline: true });
  await page.getByText('Remote · offline').waitFor();
  await shown(page, 'chat-send').click();
  const waits = shown(page, /^queued-message-/);
  await waits.locator('img').waitFor();
  await page.reload();
  await waits.locator('img').waitFor();
  await app.platform.faults.cause({ machineOffline: false });
  await chatList(page).getByText('an image to look at (image/jpeg').waitFor();
  await chatList(page).getByText('(21 B)').waitFor();
});

test('a file arrives though the answer to each step of its upload is lost', async () => {
  const page = await openHome(app);
  for (const step of ['begin-upload', 'put-chunk', 'commit']) {
    const lost = { to: `attachment-${step}`, ran: true, error: 'Target socket disconnected' };
    await app.platform.faults.cause({ answer: lost });
  }
  await bring(page, 'drop', 'garden.txt');
  await expect.poll(() => shown(page, 'chat-send').isEnabled()).toBe(true);
  await shown(page, 'chat-send').click();
  await chatList(page).getByText('(21 B)').waitFor();
});

test("a message can't be sent until a file that failed to upload is there or removed", async () => {
  const page = await openHome(app);
  await app.platform.faults.cause({
    answer: { to: 'attachment-commit', error: 'The disk is full', times: 2 },
  });
  await shown(page, 'composer-plus-button').click();
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('composer-plus-menu-item-file').click();
  const [garden, shed] = ['garden', 'shed'].map((name) => ({
    name: `${name}.txt`,
    mimeType: 'text/plain',
    buffer: Buffer.from(name),
  }));
  await (await chooser).setFiles([garden, shed].filter((file) => file !== undefined));

  await expect.poll(() => pills(page).getByText('Failed').count()).toBe(2);
  await shown(page, 'chat-composer').fill('Here they are');
  await shown(page, 'chat-composer').press('Enter');
  expect(await shown(page, 'chat-send').isDisabled()).toBe(true);
  await pills(page).first().getByLabel('The disk is full').click();
  await page.getByText('garden.txt was not transferred: The disk is full').waitFor();
  await page.keyboard.press('Escape');

  await shown(page, /^composer-attachment-retry/)
    .first()
    .click();
  await shown(page, /^composer-attachment-remove/)
    .last()
    .click();
  await expect.poll(() => shown(page, 'chat-send').isEnabled()).toBe(true);
  await shown(page, 'chat-send').click();
  await chatList(page).getByText('(6 B)').waitFor();
  expect(await chatList(page).getByText('shed.txt').count()).toBe(0);
});

test('a file dropped on the desktop goes along by its path, once', async () => {
  const page = await app.open(DESKTOP, '/desktop');
  await chatList(page).waitFor();
  const path = fileURLToPath(import.meta.url);
  const emit = `${app.platform.url}/desktop/commands/plugin:event|emit${new URL(app.platform.desktopUrl).search}`;
  const args = { event: 'tauri://drag-drop', payload: { paths: [path], position: { x: 9, y: 9 } } };
  // The desktop host may report a drop twice.
  await Promise.all(
    [1, 2].map((call) => page.request.post(emit, { data: { window: 'system', call, args } })),
  );
  await pills(page).first().waitFor();
  expect(await pills(page).count()).toBe(1);
  await shown(page, 'chat-send').click();
  await chatList(page)
    .getByText(/attachments\.test\.ts \(\d+ kB\)/)
    .waitFor();
});
