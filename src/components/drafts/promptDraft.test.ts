import { beforeEach, expect, test, vi } from 'vitest';
import { handleProjectPromptTruncated } from '@/components/conversation/prompts/projectPromptTruncated';
import { presentToast } from '@/components/ui/toast/toastPresenter';
import { ROOT } from '@/sync/personas/personas.fixture';
import { bindWobbaMachine, useWobbaStore } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { settled } from '@/sync/transcript/windowSync/requestsByHand.fixture';
import { composerOf } from './composerStore';
import { appendDraftText, openPromptDraft, type PromptDraftRequest } from './promptDraft';

const { openConversation } = vi.hoisted(() => ({ openConversation: vi.fn() }));
vi.mock('@/components/navigation/useOpenConversation', () => ({ openConversation }));
vi.mock('@/components/ui/toast/toastPresenter', () => ({ presentToast: vi.fn() }));
vi.mock('@/sync/personas/homeMode', () => ({ wobbaHomeModeFromState: () => 'wobba' }));

const open = vi.fn();
const createThread = vi.fn(async () => sessionRow({ id: 'new' }));
const draftOf = (id: string) => composerOf(id).content().text;
const wobba = { id: 'w', mainThreadId: 'main' };

beforeEach(() => {
  storage.setState(storage.getInitialState(), true);
  useWobbaStore.setState(useWobbaStore.getInitialState(), true);
  storage.getState().applySessions([sessionRow({ id: 'main' }), sessionRow({ id: 'empty', seq: 0 })]);
  for (const id of ['main', 'empty', 'new']) composerOf(id).write('');
  vi.clearAllMocks();
});

test.each([
  ['', 'Sow', 'Sow'],
  ['  Hi ', 'Sow', 'Hi\n\nSow'],
  ['Hi\n\nSow ', 'Sow', null],
])('to the draft %j the prompt %j is added: %j', (draft, prompt, text) => {
  expect(appendDraftText(draft, prompt)).toBe(text);
});

test.each<[Omit<PromptDraftRequest, 'prompt'>, object]>([
  [{ wobba }, { kind: 'wobba', sessionId: 'main' }],
  [{ wobba: { ...wobba, mainThreadId: '' } }, { kind: 'failed', reason: 'no-main-thread' }],
  [
    { wobba, workdir: '/w', machineId: 'm' },
    { kind: 'failed', reason: 'no-main-thread' },
  ],
  [
    { wobba: null, machineId: 'm' },
    { kind: 'failed', reason: 'no-main-thread' },
  ],
  [{}, { kind: 'failed', reason: 'no-machine' }],
  [
    { workdir: '/w', machineId: 'm' },
    { kind: 'thread', sessionId: 'new' },
  ],
])('a prompt for %o', async (request, result) => {
  composerOf('main').type('My words');
  expect(await openPromptDraft({ prompt: 'Sow', ...request }, { open, createThread })).toEqual(result);
  const isOpened = 'sessionId' in result;
  expect(open).toHaveBeenCalledTimes(isOpened ? 1 : 0);
  expect(draftOf('main')).toBe(request.wobba && isOpened ? 'My words\n\nSow' : 'My words');
  expect(draftOf('new')).toBe(request.workdir && isOpened ? 'Sow' : '');
});

test('a prompt stays beside the next one', async () => {
  await openPromptDraft({ wobba, prompt: 'Sow' }, { open, createThread });
  await openPromptDraft({ wobba, prompt: 'Water' }, { open, createThread });
  expect(draftOf('main')).toBe('Sow\n\nWater');
});

test.each([
  ['m', { kind: 'wobba', sessionId: 'main' }],
  ['other', { kind: 'thread', sessionId: 'new' }],
])('a prompt about machine %s, while the personas of m are shown', async (machineId, result) => {
  bindWobbaMachine('m');
  useWobbaStore.getState().setWobbas([{ ...ROOT, mainThreadId: 'main' }]);
  expect(await openPromptDraft({ prompt: 'Sow', machineId }, { open, createThread })).toEqual(result);
});

test('the request to shorten a prompt file waits in an empty conversation', async () => {
  storage.getState().applyMachines([
    {
      id: 'm',
      seq: 1,
      createdAt: 1,
      updatedAt: 1,
      active: true,
      activeAt: 1,
      metadata: null,
      metadataVersion: 1,
      hostState: null,
      hostStateVersion: 0,
    },
  ]);
  const file = (name: string, actualBytes: number) => ({ name, actualBytes, limitBytes: 65_536 });
  const notice = { sessionId: 'main', workdir: '/work', files: [file('A.md', 70_000), file('B.md', 90_000)] };
  await handleProjectPromptTruncated({ ...notice, files: [] });
  expect(presentToast).not.toHaveBeenCalled();
  await handleProjectPromptTruncated(notice);
  const [toast] = vi.mocked(presentToast).mock.lastCall ?? [];
  expect(toast?.message).toContain('B.md has about 87.9 KB, more than the 64.0 KB');
  if (toast && 'onAction' in toast) toast.onAction?.();
  await settled();
  expect(openConversation).toHaveBeenCalledWith('empty', { machineId: 'm' });
  expect(draftOf('empty')).toMatch(/^我的项目提示词 `B.md` 目前约 87.9 KB，/);
});
