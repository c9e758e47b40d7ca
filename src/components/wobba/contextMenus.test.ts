/*
 * Checks the three menu builders by the keys of their entries, joined in order into one string.
 * One comparison thus covers which entries appear, their order, the separators and what is
 * disabled. Each test starts from a full set of inputs and changes a few at a time, on a mocked
 * desktop unless it says otherwise.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import {
  buildRepoHeaderContextMenu,
  buildThreadWorkspaceContextMenu,
  buildWobbaRowContextMenu,
} from './contextMenus';

const onDesktop = vi.hoisted(() => vi.fn(() => true));
vi.mock('@/utils/tauri', async (load) => ({ ...(await load<object>()), isTauri: onDesktop }));
// The first test ends with the mock answering false, and that answer would last into the next
// tests, which expect a reveal entry.
beforeEach(() => {
  onDesktop.mockReturnValue(true);
});

const HERE = { machineId: 'm', localMachineId: 'm' };
const done = () => {};

/**
 * Brackets mark a disabled entry, as in '(reveal)'. Separators have a key as well, so they appear
 * in the string.
 */
const keys = (entries: readonly { key: string; disabled?: boolean }[]) =>
  entries.map(({ key, disabled }) => (disabled ? `(${key})` : key)).join(' ');

test("a persona's menu offers its folder only if the user has chosen one, and it is on this computer", () => {
  const wobba = { isDefault: false, workdir: '/home/u/garden', mainThreadId: 'a' };
  const menu = (change: object) =>
    keys(buildWobbaRowContextMenu({ ...HERE, wobba, canDelete: true, onDelete: done, ...change }));
  expect(menu({})).toBe('reveal copy-workdir mark-unread sep-delete delete');
  expect(menu({ localMachineId: 'other' })).toBe('copy-workdir mark-unread sep-delete delete');
  // A missing local id isn't taken for another machine, so the folder can still be revealed.
  expect(menu({ localMachineId: null })).toContain('reveal');
  expect(menu({ wobba: { ...wobba, workdir: '/home/u/.norvo/wobba/x' } })).toBe(
    'mark-unread sep-delete delete',
  );
  expect(menu({ wobba: { isDefault: true, mainThreadId: '' }, canDelete: false })).toBe('');
  onDesktop.mockReturnValue(false);
  expect(menu({})).toBe('copy-workdir mark-unread sep-delete delete');
});

test('the menu of a folder', () => {
  const menu = (change: object) =>
    keys(
      buildRepoHeaderContextMenu({
        ...HERE,
        repoOpenPath: '/home/u/garden',
        repoLabel: 'garden',
        repoExists: true,
        ...change,
      }),
    );
  expect(menu({ repoExists: false, onArchiveProject: done })).toBe(
    '(reveal) copy-workdir sep-archive archive-project',
  );
  expect(menu({ repoOpenPath: null })).toBe('copy-workdir');
  // The blank path makes the label the candidate for copying, but this label names the general
  // group and no folder. Only archiving is left, without a separator because nothing stands before
  // it.
  expect(menu({ repoOpenPath: ' ', repoLabel: '通用对话', onArchiveProject: done })).toBe('archive-project');
});

test("a thread's menu leaves out entries whose id or folder is missing", () => {
  const menu = (change: object) =>
    keys(
      buildThreadWorkspaceContextMenu({
        ...HERE,
        threadId: 't',
        threadTitle: 'Dig',
        pinned: false,
        rawThreadWorkdir: null,
        workdirExists: true,
        fallbackOpenPath: '/home/u/garden',
        threadMachine: null,
        ...change,
      }),
    );
  const ending = 'copy-session-id sep-continue continue-in-new-chat sep-archive archive';
  expect(menu({})).toBe(`pin rename mark-unread reveal copy-workdir ${ending}`);
  expect(menu({ threadMachine: 'server' })).toBe(`pin rename mark-unread ${ending}`);
  // A blank machine id removes pinning, renaming, continuing and revealing. The other entries need
  // only the thread's id or a folder.
  expect(menu({ machineId: ' ' })).toBe('mark-unread copy-workdir copy-session-id sep-archive archive');
  expect(menu({ threadId: '', fallbackOpenPath: '', onPin: done, onArchive: done })).toBe(
    'pin sep-archive archive',
  );
});
