/**
 * Content from other apps, and quick asks, on their way to a persona. The developer page replaces the share extension.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, openHome } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

async function openDeveloperPage(): Promise<Page> {
  const page = await openHome(app, PHONE);
  await page.goto(`${app.platform.url}/dev/controls`);
  return page;
}

async function shareFile(page: Page, button: string, name: string, mimeType: string, buffer: Buffer) {
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId(button).click();
  await (await chooser).setFiles({ name, mimeType, buffer });
}

test('a shared file reaches the persona once, even if the connection breaks and the first attempt fails', async () => {
  const page = await openDeveloperPage();
  await shareFile(
    page,
    'share-files',
    'beds\u202egpj.bin',
    'application/octet-stream',
    Buffer.alloc(3 * 1024 * 1024, 7),
  );
  await page.getByTestId('share-wobba-clover').click();
  await page.getByTestId('share-file-0').getByText('beds\ufffdgpj.bin').waitFor();
  await page.getByTestId('share-prompt').fill('Keep this for me');

  await app.platform.faults.cause({ answer: { to: 'attachment-commit', error: 'The disk is full' } });
  await page.getByTestId('share-send').click();
  await page.getByTestId('share-error').getByText('The disk is full').waitFor();
  // The target and the text can't be changed any more, so that no second message can result.
  expect(await page.getByTestId('share-prompt').isEditable()).toBe(false);
  expect(await page.getByTestId('share-confirm-back').isDisabled()).toBe(true);

  await app.platform.faults.cause({ answer: { to: 'attachment-put-chunk', delayMs: 300 } });
  await page.getByTestId('share-send').click();
  await page.getByTestId('share-send').getByText('正在发送…').waitFor();
  await app.platform.faults.cause({ drop: 'network' });
  await page.getByTestId('share-return-bar').waitFor();
  await chatList(page).getByText('I got:').waitFor();
  await chatList(page).getByText('(3072 kB)').waitFor();
  expect(await chatList(page).getByText('Keep this for me').count()).toBe(1);
});

test('a question asked from another app goes to the default persona at once', async () => {
  const page = await openDeveloperPage();
  await page.getByTestId('share-ask').click();
  await chatList(page).getByText('When do I sow beans?').first().waitFor();
  expect(await page.getByTestId('share-return-bar').count()).toBe(0);
});

test('a share that is cancelled is gone, and the user is back where they were', async () => {
  const page = await openDeveloperPage();
  await page.getByTestId('share-article').click();
  await page.getByTestId('share-screen').getByText('1 个链接 · 文字').waitFor();
  await page.getByTestId('share-cancel').click();
  await page.getByTestId('share-article').waitFor();
  await page.getByTestId('share-screen').waitFor({ state: 'detached' });
});

/** A quick ask listens as soon as it opens, and this browser has no microphone. */
async function closeMicrophoneAlert(page: Page): Promise<void> {
  await page.getByText('Microphone Access Required').waitFor();
  await page.getByRole('button', { name: 'OK' }).click();
}

test('a quick ask needs nothing that another app shared', async () => {
  const page = await openHome(app, PHONE);
  await page.goto(`${app.platform.url}/quick-ask`);
  await closeMicrophoneAlert(page);
  await page.getByTestId('quick-ask-text').fill('Which beans climb?');
  await page.getByTestId('quick-ask-send').click();
  await chatList(page).getByText('Which beans climb?').first().waitFor();
});

test('a quick ask sends the image with the text', async () => {
  const page = await openDeveloperPage();
  await shareFile(page, 'share-quick-ask', 'shot.png', 'image/png', await page.screenshot());
  await page.getByTestId('quick-ask-shot').waitFor();
  await closeMicrophoneAlert(page);
  await page.getByTestId('quick-ask-text').fill('What is this?');
  await page.getByTestId('quick-ask-send').click();
  await chatList(page).getByText('What is this?').waitFor();
  await chatList(page).getByText('shot.png').waitFor();
});
