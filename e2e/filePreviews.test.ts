/** The previews of files: each type, written by real programs, and malicious files. */

import type { BrowserContextOptions, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

const cards = (page: Page) => page.getByTestId('attachment-file-card');
const shown = (page: Page) => page.getByTestId('file-preview-page');
const next = (page: Page) => page.getByTestId('file-pager-next').click();
const frame = (page: Page, id: string) => page.frameLocator(`[data-testid=${id}]`);

async function askForSamples(window?: BrowserContextOptions): Promise<Page> {
  const page = await openHome(app, window);
  await send(page, 'show me the samples');
  // A streaming answer is rendered in parts, each with attachments of its own. The machine's files come last.
  await chatList(page).getByText('Show 8 more').waitFor();
  return page;
}

async function open(page: Page, name: string): Promise<void> {
  await cards(page).filter({ hasText: name }).getByRole('button', { name: 'Preview' }).click();
  await shown(page).getByText(name, { exact: true }).waitFor();
}

test('each kind of attachment has a preview, and the user can page through them', async () => {
  const page = await askForSamples();
  await open(page, 'Bell.mp3');
  await expect
    .poll(() => page.locator('audio').evaluate((player: HTMLAudioElement) => Math.round(player.duration)))
    .toBe(4);
  await page.getByText('1 of 12').waitFor();

  await next(page);
  await frame(page, 'file-page').getByText('Fence and posts').waitFor();
  await next(page);
  const budget = frame(page, 'file-page');
  await budget.getByText('1,295.40').waitFor();
  await budget.getByText('Beds', { exact: true }).click();
  await budget.getByText('Tomatoes').waitFor();

  await next(page);
  await page.getByTestId('file-preview-image').locator('img').waitFor();
  await page.keyboard.press('ArrowRight');
  await frame(page, 'file-page').getByText('The garden in spring').waitFor();
  await next(page);
  await frame(page, 'file-pdf').locator('canvas').first().waitFor();
  await frame(page, 'file-pdf').locator('.words').getByText('Tomatoes').waitFor();

  await next(page);
  await shown(page).getByText('Buy seeds').waitFor();
  await page.getByRole('button', { name: 'Source' }).click();
  await page.getByTestId('file-source-viewport').getByText('- [ ] Buy seeds').waitFor();
  await next(page);
  await shown(page).getByText('Cannot display binary file content').waitFor();
  await next(page);
  await page.getByTestId('file-preview-image').locator('img').waitFor();
  await next(page);
  await expect
    .poll(() => page.locator('video').evaluate((player: HTMLVideoElement) => player.videoWidth))
    .toBe(480);
  await next(page);
  await frame(page, 'file-page').getByText('A garden in three months').waitFor();
  await next(page);
  await page.getByTestId('file-source-viewport').getByText('<h1>Watering plan</h1>').waitFor();
  expect(await page.getByTestId('file-pager-next').isDisabled()).toBe(true);

  await page.goBack();
  await chatList(page).waitFor();
});

test('a finger pages by a swipe, not by a tap', async () => {
  const page = await askForSamples(PHONE);
  await open(page, 'Notes.md');
  const screen = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    screen.send('Input.dispatchTouchEvent', { type, touchPoints });
  await page.touchscreen.tap(200, 650);
  await touch('touchStart', { x: 330, y: 650 });
  await touch('touchMove', { x: 60, y: 650 });
  await touch('touchEnd');
  await shown(page).getByText('Seed mix.bin').waitFor();
});

test('a document opens its links outside of the app, and saving it downloads the original file', async () => {
  const page = await askForSamples();
  await open(page, 'Letter.docx');
  await page.context().route('https://example.com/**', (route) => route.fulfill({ body: 'The noticeboard' }));
  const opened = page.waitForEvent('popup');
  await frame(page, 'file-page').getByText('the noticeboard').click();
  await (await opened).getByText('The noticeboard').waitFor();
  await frame(page, 'file-page').getByText('The garden in spring').waitFor();
  const saved = page.waitForEvent('download');
  await page.getByTestId('file-save').click();
  expect((await saved).suggestedFilename()).toBe('Letter.docx');
});

/** Opens an attachment that the server doesn't have. */
async function openMade(page: Page, name: string, body: string | Buffer): Promise<void> {
  await page.unrouteAll();
  await page.route('**/v1/relay/*', (route) => {
    const isHead = route.request().method() === 'HEAD';
    return route.fulfill(isHead ? { headers: { 'content-length': String(body.length) } } : { body });
  });
  const query = new URLSearchParams({ name, fileId: Buffer.from('Notes.md').toString('base64url') });
  await page.goto(`${app.platform.url}/file-preview?${query}`);
}

const INVOICE = `%PDF-1.4
1 0 obj <</Type /Catalog /Pages 2 0 R>> endobj
2 0 obj <</Type /Pages /Kids [3 0 R] /Count 1>> endobj
3 0 obj <</Type /Page /Parent 2 0 R /MediaBox [0 0 300 200] /Contents 4 0 R /Resources <</Font <</F 5 0 R>>>>>> endobj
4 0 obj <</Length 46>> stream
BT /F 24 Tf 20 100 Td <75355b5053d17968> Tj ET
endstream endobj
5 0 obj <</Type /Font /Subtype /Type0 /BaseFont /STSong /Encoding /UniGB-UCS2-H /DescendantFonts [6 0 R]>> endobj
6 0 obj <</Type /Font /Subtype /CIDFontType2 /BaseFont /STSong /CIDSystemInfo <</Registry (Adobe) /Ordering (GB1) /Supplement 2>> /FontDescriptor 7 0 R>> endobj
7 0 obj <</Type /FontDescriptor /FontName /STSong /Flags 6 /FontBBox [0 0 1000 900] /ItalicAngle 0 /Ascent 859 /Descent -140 /StemV 80>> endobj
trailer <</Root 1 0 R>>
`;

test('a PDF shows its text when its font only names its character map', async () => {
  const page = await openHome(app);
  await openMade(page, 'Invoice.pdf', INVOICE);
  await frame(page, 'file-pdf').locator('.words').getByText('电子发票').waitFor();
});

const AWAY = 'https://away.example/';
const HOSTILE = [
  {
    name: 'say "hi"\n<b>50%.svg',
    body: `<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40"><script>fetch('${AWAY}')</script><image href="${AWAY}a.png"/><rect width="9" height="9"/></svg>`,
    shows: (page: Page) => page.getByTestId('file-preview-image').locator('img'),
  },
  {
    name: 'page.html',
    body: `<img src="${AWAY}b.png"><script src="${AWAY}c.js"></script>`,
    shows: (page: Page) => page.getByTestId('file-source-viewport').getByText(AWAY).first(),
  },
  {
    name: 'huge.png',
    // The header names a size of 60,000 × 60,000 pixels.
    body: Buffer.from('89504e470d0a1a0a0000000d494844520000ea600000ea600806000000', 'hex'),
    shows: (page: Page) => page.getByRole('button', { name: 'Retry' }),
  },
  {
    name: 'broken.docx',
    body: 'PK\x03\x04 and nothing else',
    shows: (page: Page) => shown(page).getByText('Cannot display binary file content'),
  },
];

test('malicious files reach neither the network nor the app', async () => {
  const page = await openHome(app);
  const requestedUrls: string[] = [];
  page.on('request', (request) => requestedUrls.push(request.url()));
  for (const { name, body, shows } of HOSTILE) {
    await openMade(page, name, body);
    await shows(page).waitFor();
    await shown(page)
      .getByText(name.split('\n').at(-1) ?? '')
      .first()
      .waitFor();
  }
  expect(requestedUrls.filter((url) => url.startsWith(AWAY))).toEqual([]);
});
