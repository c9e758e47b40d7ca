import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { openHome, send } from './support/chatList';
import { answerRequest, shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

/** What a screen reader has been given to say, as Chromium's accessibility tree has it. */
async function announced(page: Page): Promise<string[]> {
  const tree = await page.context().newCDPSession(page);
  const { nodes } = await tree.send('Accessibility.getFullAXTree');
  await tree.detach();
  const isWithinLog = (id: string | undefined): boolean => {
    const node = nodes.find(({ nodeId }) => nodeId === id);
    return !!node && (node.role?.value === 'log' || isWithinLog(node.parentId));
  };
  return nodes
    .filter(({ role, parentId }) => role?.value === 'StaticText' && isWithinLog(parentId))
    .map(({ name }) => String(name?.value));
}

test('a screen reader learns that the agent answers, what it needs, and once what it answered', async () => {
  const page = await openHome(app);
  // What announces them loads after the first screen.
  const greet = async () => {
    await send(page, 'hello');
    return announced(page);
  };
  await expect.poll(greet, { interval: 1500 }).toContain('Wobba is answering');

  await send(page, 'run ls');
  await expect.poll(() => announced(page)).toContain('Your permission is needed: Terminal, ls');
  const request = page.getByRole('group', { name: 'Your permission is needed: Terminal, ls' });
  await answerRequest(request.getByRole('button', { name: 'Yes', exact: true }));
  await expect
    .poll(async () => (await announced(page)).filter((words) => words.startsWith('Done.')))
    .toHaveLength(1);
});

test('who comes in the middle of an answer sees and hears that it is under way, and hears all of it', async () => {
  const page = await openHome(app);
  await send(page, 'essay 2500 slow');
  await shown(page, 'live-tail').getByText('2.').waitFor();
  await page.reload();
  await shown(page, 'live-tail').getByText(/^…/).waitFor();
  await expect.poll(() => announced(page)).toContain('Wobba is answering');
  const answers = async () => (await announced(page)).filter((words) => words.startsWith('1. '));
  await expect.poll(answers, { timeout: 60_000 }).toHaveLength(1);
});

test('a screen reader learns how much a search has found, once the typing rests', async () => {
  const page = await openHome(app);
  const found = async () => (await announced(page)).filter((words) => words.startsWith('Search Results'));
  await shown(page, 'sidebar-search').pressSequentially('wobb');
  await expect.poll(found).toEqual(['Search Results (1)']);
  await page.keyboard.press('Enter');
  await shown(page, 'session-search-field').waitFor();
  await shown(page, 'search-hit').first().waitFor();
  await expect.poll(found).toHaveLength(2);
});

test('a screen reader learns which picture and which file the user has turned to', async () => {
  const page = await openHome(app);
  await send(page, 'make an album');
  const thumbnails = page.getByTestId('tool-image-strip').getByTestId('chat-image');
  // The visible pictures and the next ones load in any order.
  await thumbnails.nth(6).waitFor();
  await thumbnails.nth(1).click();
  const preview = page.getByRole('dialog', { name: 'Image: photo.png (2 / 12)' });
  await preview.getByRole('button', { name: 'Next image' }).click();
  await page.getByRole('dialog', { name: 'Image: portrait.png (3 / 12)' }).waitFor();
  await expect.poll(() => announced(page)).toContain('Image: portrait.png (3 / 12)');
  await page.keyboard.press('Escape');

  await send(page, 'show me the samples');
  // A streaming answer is rendered in parts, each with attachments of its own.
  await page.getByText('Show 8 more').waitFor();
  const card = page.getByTestId('attachment-file-card').filter({ hasText: 'Notes.md' });
  await card.getByRole('button', { name: 'Preview' }).click();
  await expect.poll(() => announced(page)).toContain('Notes.md');
  await page.getByTestId('file-pager-next').click();
  await expect.poll(() => announced(page)).toContain('Seed mix.bin');
});

test.each([
  ['a phone', PHONE],
  ['a computer', DESKTOP],
])(
  'on %s, a page that opens from another is read out, and so is a deletion, after which its neighbour has the focus',
  async (_, window) => {
    const page = await openHome(app, window);
    const focused = () =>
      page.evaluate(() => [
        document.activeElement?.tagName,
        document.activeElement?.getAttribute('aria-label'),
      ]);
    await page.goto(`${app.platform.url}/settings/appearance`);
    // What moves the focus loads after the first screen.
    await expect.poll(() => page.title()).toMatch(/^Appearance/);
    await shown(page, 'settings-theme').focus();
    await page.keyboard.press('Enter');
    await expect.poll(focused).toEqual(['H1', null]);

    await page.goto(`${app.platform.url}/settings/secrets`);
    const buttons = shown(page, /^secret-delete-/);
    const neighbour = await buttons.nth(-2).getAttribute('aria-label');
    await buttons.last().focus();
    await page.keyboard.press('Enter');
    await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).focus();
    await page.keyboard.press('Enter');
    await expect.poll(focused).toEqual(['BUTTON', neighbour]);
    expect(await announced(page)).toContain('Done');
  },
);
