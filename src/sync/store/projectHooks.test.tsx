// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import type { GitStatus } from '../projects/gitStatus';
import { loadCachedThreadProjects } from '../settings/persistence';
import { useCachedThreadProjects, useSessionProjectGitStatus } from './projectHooks';
import { storage } from './storage';
import { sessionRow } from './testRecords.fixture';

const status: GitStatus = {
  branch: 'main',
  isDirty: true,
  modifiedCount: 1,
  untrackedCount: 0,
  stagedCount: 0,
  stagedLinesAdded: 0,
  stagedLinesRemoved: 0,
  unstagedLinesAdded: 2,
  unstagedLinesRemoved: 0,
  linesAdded: 2,
  linesRemoved: 0,
  linesChanged: 2,
  lastUpdatedAt: 1,
  upstreamBranch: null,
};

test('the git status of one session reaches all who work in its folder', () => {
  const { applySessions, applyGitStatus } = storage.getState();
  // The two rows differ only in their id, so they share one folder and with it one project.
  applySessions([sessionRow(), sessionRow({ id: 'b' })]);
  const read = drawHook(() => useSessionProjectGitStatus('b'));
  act(() => applyGitStatus('a', status));
  act(() => applyGitStatus('b', null));
  // Null before the first read, then the status applied through a, then null again, since the read
  // for b overwrites the entry of the same project.
  expect(read.results).toEqual([null, status, null]);
  // The tests here share one store, so a hook left mounted would go on following it.
  read.unmount();
});

test('a remembered project folder is known however it is written, once its machine’s home folder is known', () => {
  const { applyMachines, upsertThreadProject, deleteThreadProject } = storage.getState();
  const read = drawHook(() => useCachedThreadProjects().map(({ workdir }) => workdir));
  act(() => upsertThreadProject({ machineId: 'm', workdir: '/home/ada/app' }));
  // The store does not know machine m yet, so ~ cannot be matched with /home/ada and the folder
  // stays in the stored list.
  act(() => deleteThreadProject('m', '~/app/'));
  expect(loadCachedThreadProjects()).toHaveLength(1);
  const metadata = {
    host: 'h',
    platform: 'linux',
    pelluCliVersion: '1',
    pelluHomeDir: '/p',
    homeDir: '/home/ada',
  };
  applyMachines([
    {
      id: 'm',
      seq: 1,
      createdAt: 1,
      updatedAt: 1,
      active: true,
      activeAt: 1,
      metadata,
      metadataVersion: 1,
      hostState: null,
      hostStateVersion: 0,
    },
  ]);
  act(() => deleteThreadProject('m', '~/app/'));
  // Neither the deletion without effect nor the machine's arrival adds a result; only the two
  // changes of the list do.
  expect(read.results).toEqual([[], ['/home/ada/app'], []]);
  expect(loadCachedThreadProjects()).toEqual([]);
  read.unmount();
});
