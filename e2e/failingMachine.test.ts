/** Every page with data from a machine reports it when the machine fails, and offers to try again. */
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { visit } from './support/addresses';
import { PHONE, signIn, startTestApp, type TestApp } from './support/app';
import { answerDialog, shown } from './support/page';

const PAGES = [
  '/?session=clover-beans',
  '/session/long-conversation/details',
  '/session/long-conversation/message/any',
  '/session/long-conversation/products',
  '/session/long-conversation/files',
  '/session/clover-main/task/item:clover-fence',
  '/session/clover-main/task-thread/clover-beans',
  '/wobba/default/ideas',
  '/agent',
  '/agent/gardener',
  '/skills',
  '/inbox',
  '/inbox?tab=sources',
  '/settings/profiles',
  '/settings/usage',
  '/settings/secrets',
  '/settings/hooks',
  '/settings/mcp',
  '/settings/storage',
  '/settings/archived-threads',
];

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterEach(() => app.platform.faults.clear());
afterAll(() => app?.close());

test.each([
  ['an error', { error: 'The disk is on fire' }],
  ['rubbish', { body: {} }],
])(
  'a machine that answers %s',
  async (_, answer) => {
    const page = await app.open(PHONE);
    await signIn(page, app.platform.account);
    await shown(page, 'conversation-welcome').waitFor();
    await app.platform.faults.cause({ answer: { to: '*', times: 10_000, ...answer } });

    const silent: string[] = [];
    for (const path of PAGES) {
      await visit(page, path);
      await page.waitForURL((url) => url.pathname + url.search === path);
      await shown(page, 'load-error')
        .first()
        .waitFor({ timeout: 15_000 })
        .catch(() => silent.push(path));
    }
    expect(silent).toEqual([]);

    await app.platform.faults.clear();
    await shown(page, 'load-error').getByRole('button', { name: 'Reload' }).click();
    await shown(page, 'load-error').waitFor({ state: 'detached' });
  },
  400_000,
);

test('a refused press says why', async () => {
  const { faults, account } = app.platform;
  const page = await app.open();
  await signIn(page, account);
  await shown(page, 'conversation-welcome').waitFor();
  const isTold = async (error: string) => {
    await page.getByRole('dialog').getByText(error).waitFor();
    await answerDialog(page, 'OK');
  };

  await visit(page, '/settings/mcp');
  await faults.cause({ answer: { to: 'toggle-mcp-server', error: 'The clock is in use' } });
  await page.getByRole('switch', { name: 'World clock' }).click();
  await isTold('The clock is in use');

  const work = {
    id: 'seedlings',
    status: 'running',
    title: 'Watch the seedlings',
    stopAction: { method: 'stop-run' },
  };
  await faults.cause({
    answer: { to: 'list-work-items', times: 100, body: { success: true, data: [work] } },
  });
  await faults.cause({ answer: { to: 'stop-run', error: 'The gardener is asleep' } });
  await visit(page, '/session/empty-conversation');
  await shown(page, 'toolbar-work-items').click();
  await page.getByRole('button', { name: 'Stop' }).click();
  await isTold('The gardener is asleep');
});
