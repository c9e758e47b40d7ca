/** The abilities page: a machine's plugins, the entries that the user has added, and agents elsewhere. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openEmptyConversation, openHome } from './support/chatList';
import { showDocument, shown } from './support/page';

/**
 * All three tests use this one app and its machine, so changes last from one test to the next.
 * They stay apart by working on different plugins.
 */
let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
// If the start fails, there is no app to close, and the start's own error remains the one
// reported.
afterAll(() => app?.close());

test('the user finds, switches and updates plugins, manages their own entries, and gives an agent elsewhere a task', async () => {
  const { page, conversation, field } = await openEmptyConversation(app);
  await field.fill('add my own entries');
  await field.press('Enter');
  // Moon in the composer shows that the entries asked for have arrived, before the page that lists
  // them is opened.
  await conversation.getByTestId('composer-user-strip').getByText('Moon').waitFor();

  await page.getByTestId('open-skills').click();
  // The diagnostics name the entry `beds`. Once that entry is deleted below, the whole box has to
  // go, not just its line.
  await page.getByTestId('slot-diagnostics').getByText('beds · garden-gate — unregistered slot').waitFor();
  const moon = page.getByTestId('user-slot-garden/moon');
  await moon.getByText('Disable').click();
  await moon.getByText('(off)').waitFor();
  await page.getByTestId('user-slot-delete-garden/beds').click();
  await page.getByTestId('slot-diagnostics').waitFor({ state: 'detached' });

  const { machine } = app.platform;
  // Asks the machine itself for its plugins, so the checks cover what is stored there and not only
  // what the page shows.
  const plugin = async (id: string) => {
    const answer = await machine.call({ scope: machine.id, method: 'list-host-plugins', params: {} });
    const { plugins } = answer as { plugins: { id: string; enabled: boolean; installedVersion?: string }[] };
    return plugins.find((other) => other.id === id);
  };
  // The words are in capitals and are neither the plugin's id nor its button's name, so the search
  // has to ignore case and look beyond these two. The other row's disappearance shows that the
  // filter has taken effect.
  await page.getByTestId('plugin-search').fill('GARDENS AROUND');
  await page.getByTestId('plugin-row-frost-guard').waitFor({ state: 'detached' });
  await page.getByTestId('plugin-enable-neighbours').click();
  // The click doesn't wait for the machine's answer, so the state is asked for until it has
  // changed.
  await expect.poll(() => plugin('neighbours')).toMatchObject({ enabled: false });
  // The search has hidden the row of `frost-guard`, which the next step needs.
  await page.getByTestId('plugin-search-clear').click();
  await page.getByTestId('plugin-update-frost-guard').click();
  // The switch marks the end of the update. After that, a single look at the version is enough.
  await page.getByTestId('plugin-enable-frost-guard').waitFor();
  expect(await plugin('frost-guard')).toMatchObject({ installedVersion: '1.1.0' });

  await page.getByRole('button', { name: 'Neighbours' }).click();
  await page.getByTestId('plugin-detail-neighbours').waitFor();
  await page.goBack();
  await page.getByTestId('plugin-row-neighbours').waitFor();

  await page.getByTestId('ability-tab-agents').click();
  await page.getByTestId('agent-address').fill('http://127.0.0.1:8090');
  await page.getByTestId('agent-address').press('Enter');
  // The card has to be there before a task can be sent to its agent.
  await page.getByTestId('agent-card').getByText('Weather station').waitFor();
  await page.getByTestId('agent-task').fill('Will it freeze?');
  await page.getByTestId('agent-task-send').click();
  await page.getByTestId('agent-result').getByText('no frost').waitFor();
});

test('a link opens a plugin once, and going back leads to the list', async () => {
  const page = await openHome(app);
  // The link is loaded on top of the home, yet Back has to show the list of plugins and not the
  // home.
  await page.goto(`${app.platform.url}/skills?plugin=almanac`);
  await page.getByTestId('plugin-detail-almanac').getByText('Almanac').first().waitFor();
  await page.goBack();
  await page.getByTestId('plugin-row-almanac').waitFor();
  await page.goForward();
  await page.getByTestId('plugin-detail-almanac').waitFor();
  await page.reload();
  // After the reload, the page's own back button is used instead of the browser's.
  await page.getByTestId('plugin-detail-back-almanac').click();
  await page.getByTestId('plugin-row-almanac').waitFor();
  // `count` doesn't wait. It is asked only when the list is there, and shows that the address
  // hasn't opened the plugin a second time.
  expect(await page.getByTestId('plugin-detail-almanac').count()).toBe(0);
});

test('what an agent has changed shows when the page is opened again, and when the user comes back to its tab', async () => {
  const page = await openHome(app);
  const { machine } = app.platform;
  // Switches the plugin on the machine, past the page, as an agent would.
  const change = (enabled: boolean) =>
    machine.call({
      scope: machine.id,
      method: 'set-host-plugin-enabled',
      params: { pluginId: 'mail-accounts', enabled },
    });
  // A locator looks for its element at each use, so this one serves before the page is open and
  // after it is opened again.
  const mail = shown(page, 'plugin-row-mail-accounts').getByRole('switch');
  await shown(page, 'open-skills').click();
  await expect.poll(() => mail.isChecked()).toBe(true);

  await page.getByText('Clover', { exact: true }).first().click();
  // The page has to be gone before the change. Otherwise the switch could follow while still open,
  // and opening the page again would prove nothing.
  await mail.waitFor({ state: 'detached' });
  await change(false);
  await shown(page, 'open-skills').click();
  await expect.poll(() => mail.isChecked()).toBe(false);

  await showDocument(page, 'hidden');
  // The change falls between hiding and showing the document, so it stands for one made while the
  // user was in another tab.
  await change(true);
  await showDocument(page, 'visible');
  await expect.poll(() => mail.isChecked()).toBe(true);
});
