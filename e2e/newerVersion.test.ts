/** An open tab while another version of the app is put on the server, where the parts that it has not loaded yet are then missing. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, signIn, startTestApp, type TestApp } from './support/app';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('a tab leaves the reload to the user when a part is missing, and then keeps its draft or asks first', async () => {
  const page = await app.open(DESKTOP);
  const shown = (id: string) => page.getByTestId(id).filter({ visible: true });
  await signIn(page, app.platform.account);
  await shown('chat-composer').fill('buy onions');
  // The device has no room for the file.
  await page.evaluate(() => {
    IDBObjectStore.prototype.put = () => {
      throw new Error('full');
    };
    const clipboardData = new DataTransfer();
    clipboardData.items.add(new File(['onions'], 'list.txt'));
    document.activeElement?.dispatchEvent(
      new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }),
    );
  });
  await page.getByText('list.txt').waitFor();

  let isReplaced = false;
  let loads = 0;
  page.on('domcontentloaded', () => {
    loads += 1;
  });
  await page.route('**/_expo/*.js', (route) =>
    isReplaced ? route.fulfill({ status: 404 }) : route.fallback(),
  );
  await page.route(`${app.platform.url}/`, async (route) => {
    const answer = await route.fetch();
    const body = await answer.text();
    await route.fulfill({ response: answer, body: body.replace(/entry-\w+/, 'entry-newer') });
  });
  // What the first screen loads later must not meet the change by itself.
  await page.waitForLoadState('networkidle');
  isReplaced = true;

  await shown('open-settings').click();
  await shown('newer-version-action').waitFor();
  expect(loads).toBe(0);
  isReplaced = false;
  await page.unrouteAll();
  const isAsked = page.waitForEvent('dialog').then((question) => question.accept());
  await Promise.all([isAsked, shown('newer-version-action').click()]);
  await shown('settings-profile-card').waitFor();
  expect(loads).toBe(1);
  await shown('settings-back-to-app').click();
  expect(await shown('chat-composer').inputValue()).toBe('buy onions');
});
