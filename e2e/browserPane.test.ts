/** The browser beside a conversation in the desktop app. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';

let app: TestApp;

beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app.close());

test('someone opens the pane beside a conversation, opens, changes and closes tabs, and finds it again', async () => {
  const page = await app.open(DESKTOP, '/desktop');
  const area = page.getByTestId('browser-pane-area');
  const tabs = page.getByTestId(/^cef-pane-tab-[\da-f-]{36}$/);
  const address = page.getByTestId('cef-pane-address-input');
  const toggle = page.getByTestId('header-browser').filter({ visible: true });
  await page.getByTestId('conversation-welcome').waitFor();

  await toggle.click();
  await expect.poll(() => tabs.allInnerTexts()).toEqual(['New tab']);

  await address.click();
  await Promise.all([page.keyboard.insertText(app.platform.url), page.keyboard.press('Enter')]);
  await expect.poll(() => tabs.allInnerTexts()).toEqual(['NorvoHost']);
  expect(await page.getByRole('option').count()).toBe(0);
  await page.getByTestId('cef-pane-new-tab').click();
  await expect.poll(() => tabs.allInnerTexts()).toEqual(['NorvoHost', 'New tab']);
  expect(await address.inputValue()).toBe('');
  await tabs.first().click();
  await expect.poll(() => address.inputValue()).toContain(app.platform.url);

  // Another conversation has a browser of its own.
  await page.getByText('Clover').click();
  await area.waitFor({ state: 'detached' });
  await toggle.click();
  await expect.poll(() => tabs.allInnerTexts()).toEqual(['New tab']);
  await page.getByText('Wobba', { exact: true }).first().click();
  await expect.poll(() => tabs.allInnerTexts()).toEqual(['NorvoHost', 'New tab']);
  // The column doesn't move, but the host must still place its view there.
  await page.getByText('Clover').click();
  await expect.poll(() => tabs.allInnerTexts()).toEqual(['New tab']);
  await page.locator('#native-pane').waitFor();
  await page.getByText('Wobba', { exact: true }).first().click();
  await expect.poll(() => tabs.allInnerTexts()).toEqual(['NorvoHost', 'New tab']);
  await page.reload();
  await expect.poll(() => tabs.allInnerTexts(), { timeout: 10_000 }).toEqual(['NorvoHost', 'New tab']);

  await toggle.click();
  await area.waitFor({ state: 'detached' });
  await toggle.click();
  await page
    .getByTestId(/^cef-pane-tab-close-/)
    .first()
    .click();
  await expect.poll(() => tabs.allInnerTexts()).toEqual(['New tab']);
  await page.getByTestId(/^cef-pane-tab-close-/).click();
  await area.waitFor({ state: 'detached' });
});

test('a page beside the conversation works as in any browser', async () => {
  const page = await app.open(DESKTOP, '/desktop');
  const address = page.getByTestId('cef-pane-address-input');
  await page.getByTestId('header-browser').filter({ visible: true }).click();
  const form = `<form action="${app.platform.url}/cef-newtab.html"><input name="wanted" style="position:fixed;inset:0">`;
  await address.fill(`data:text/html,${form}`);
  await address.press('Enter');

  const picture = page.getByTestId('browser-screencast');
  await expect.poll(() => address.inputValue()).toContain('data:');
  // The page is opened after the first connection of the picture. What is typed before must not become a message.
  await expect
    .poll(async () => {
      await picture.click();
      await page.keyboard.type('Beans');
      await page.keyboard.press('Enter');
      return address.inputValue();
    })
    .toContain('?wanted=Beans');
  expect(await page.getByTestId('user-bubble').count()).toBe(0);

  // A larger window shows more of the page.
  await page.setViewportSize({ width: 1500, height: 900 });
  await page.setViewportSize({ width: 1400, height: 700 });
  await address.fill(`${app.platform.url}/favicon.png`);
  await page.getByRole('option', { name: 'Go to' }).click();
  await expect.poll(() => address.inputValue()).toContain('/favicon.png');
  expect(await picture.innerText()).toBe('');

  // A website whose paths equal those of the app's own pages is still a website.
  const website = app.platform.url.replace('127.0.0.1', 'localhost');
  for (const path of ['/cef-newtab.html', '/pane/session/welcome']) {
    await address.fill(website + path);
    await address.press('Enter');
    await expect.poll(() => address.inputValue()).toBe(website + path);
    await picture.waitFor();
  }

  // The user copies from the picture, and chooses from a list in it.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  const list = '<select name="bed" onchange="form.submit()"><option>North<option>South<option>West</select>';
  const beds = `<form action="${app.platform.url}/cef-newtab.html">${list}</form>Beans and peas`;
  await address.fill(
    `data:text/html,<body style="margin:0;font-size:20px"><style>select{font:20px arial}</style>${beds}`,
  );
  await address.press('Enter');
  // The page before it has a button in the same place.
  await expect.poll(() => address.inputValue()).toContain('data:');
  await expect
    .poll(async () => {
      await picture.click();
      await page.keyboard.press('Control+a');
      await page.keyboard.press('Control+c');
      return page.evaluate(() => navigator.clipboard.readText());
    })
    .toContain('Beans and peas');

  await picture.click({ position: { x: 30, y: 12 } });
  // The second row of the list.
  await picture.click({ position: { x: 30, y: 72 } });
  await expect.poll(() => address.inputValue()).toContain('?bed=South');
});
