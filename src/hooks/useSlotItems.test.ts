// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { HostPluginSchema } from '@/sync/hostPlugins/hostPlugin';
import { invalidateHostPluginQueryCache } from '@/sync/hostPlugins/queryCache';
import { announceMachineReturns } from '@/sync/machines/machineReturns';
import { drawHook } from '@/utils/drawHook.fixture';
import { setPluginListSource, useSlotItems } from './useSlotItems';

vi.mock('./useUserSlots', () => {
  const none: [] = [];
  return { useUserSlotsVisible: () => true, useUserSlotEntries: () => none };
});

type Answer = {
  machineId: string;
  workdir?: string;
  give: (id: string) => Promise<void>;
  fail: () => Promise<void>;
};
const requests: Answer[] = [];
const lastRequest = () => requests.at(-1) ?? expect.fail('nothing was requested');

function answerByHand() {
  requests.length = 0;
  setPluginListSource(
    (machineId, workdir) =>
      new Promise((resolve, reject) => {
        const entry = { id: 'e', title: 'E', slot: 'composer-plus', target: { kind: 'rpc', rpc: 'run' } };
        requests.push({
          machineId,
          workdir,
          give: (id) =>
            act(async () => resolve({ plugins: [HostPluginSchema.parse({ id, entries: [entry] })] })),
          fail: () => act(async () => reject(new Error('offline'))),
        });
      }),
  );
}
afterEach(() => setPluginListSource(null));

test('the items follow the conversation, whatever the order of the answers', async () => {
  answerByHand();
  const read = (machineId: string | null, workdir?: string) => () =>
    useSlotItems('composer-plus', machineId, workdir);
  const hook = drawHook(read('a', '/one'), { memoised: true });
  const keys = () => hook.now().map(({ key }) => key);
  const first = lastRequest();
  hook.draw(read('a', '/two'));
  await lastRequest().give('two');
  await first.give('one');
  expect(keys()).toEqual(['plugin:two:e']);

  hook.draw(read('a', '/three'));
  expect(keys()).toEqual(['plugin:two:e']);
  await lastRequest().fail();
  expect(keys()).toEqual([]);
  act(() => announceMachineReturns(new Set(['a']), []));
  await lastRequest().give('back');
  expect(keys()).toEqual(['plugin:back:e']);

  act(() => invalidateHostPluginQueryCache('other'));
  const before = requests.length;
  act(() => invalidateHostPluginQueryCache('a'));
  expect(requests).toHaveLength(before + 1);
  await lastRequest().give('installed');
  expect(keys()).toEqual(['plugin:installed:e']);

  hook.draw(read('b'));
  expect(keys()).toEqual([]);
  hook.draw(read(null));
  expect(lastRequest()).toMatchObject({ machineId: 'b', workdir: undefined });
});
