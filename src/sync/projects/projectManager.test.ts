/*
 * Feeds a project manager whole lists of sessions and checks the projects it derives, their git
 * status and their machine details. Each list replaces the one before, so a session left out of it
 * also leaves its project. The clock is faked and starts at 1000, which lets the tests compare
 * update times exactly.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ProjectManager } from './projectManager';

const session = (id: string, path: string, machineId: string | undefined = 'm') => ({
  id,
  metadata: { path, machineId, host: 'host' },
});

let manager: ProjectManager;
// A new manager for each test makes the ids start again at project_1.
beforeEach(() => {
  vi.useFakeTimers({ now: 1000 });
  manager = new ProjectManager();
});

test('sessions form a project for each machine and folder, and move and leave with their list', () => {
  manager.updateSessions([
    session('a', '/app'),
    session('b', '/app'),
    session('c', '/app', 'other'),
    session('d', ''),
    { id: 'e', metadata: null },
  ]);
  expect(manager.getProjects().map(({ id, sessionIds }) => [id, sessionIds])).toEqual([
    ['project_1', ['a', 'b']],
    ['project_2', ['c']],
  ]);
  // Sessions d, with an empty path, and e, without metadata, belong to no project, which leaves 3
  // sessions in 2 projects.
  expect(manager.getStats()).toEqual({ projectCount: 2, sessionCount: 3, avgSessionsPerProject: 1.5 });

  vi.setSystemTime(2000);
  // Held across the next update to show that a list already handed out isn't changed in place.
  const before = manager.getProjectSessions('project_1');
  manager.updateSessions([session('a', '/app'), session('b', '/moved')]);
  expect(before).toEqual(['a', 'b']);
  expect(manager.getProjectSessions('project_1')).toEqual(['a']);
  expect(manager.getProjectForSession('b')).toMatchObject({ id: 'project_3', key: { path: '/moved' } });
  expect(manager.getProject('project_2')).toBeNull();

  manager.updateSessions([]);
  expect(manager.getProjects()).toEqual([]);
});

test('the project whose git status came last stands first, and its sessions share the status', () => {
  manager.updateSessions([session('a', '/one'), session('b', '/two'), session('c', '/two')]);
  const held = manager.getProjects();
  // Without a change the same array comes back, so callers can compare by identity.
  expect(manager.getProjects()).toBe(held);

  vi.setSystemTime(2000);
  // Even a null status stamps the time, which moves '/two' to the front; an unknown session is
  // ignored.
  manager.updateSessionProjectGitStatus('b', null);
  manager.updateSessionProjectGitStatus('nobody', null);
  expect(
    manager.getProjects().map(({ key, lastGitStatusUpdate }) => [key.path, lastGitStatusUpdate]),
  ).toEqual([
    ['/two', 2000],
    ['/one', undefined],
  ]);
  expect(manager.getSessionProjectGitStatus('c')).toBeNull();
});

test('a project takes over what its machine tells anew', () => {
  const metadata = { host: 'h', platform: 'linux', pelluCliVersion: '1', pelluHomeDir: '/p', homeDir: '/h' };
  const renamed = { ...metadata, displayName: 'Tower' };
  manager.updateSessions([session('a', '/app')], new Map([['m', metadata]]));
  vi.setSystemTime(2000);
  // Equal metadata must not count as a change, so updatedAt stays at 1000 although the clock reads
  // 2000.
  manager.updateSessions([session('a', '/app')], new Map([['m', metadata]]));
  expect(manager.getProject('project_1')?.updatedAt).toBe(1000);
  manager.updateSessions([session('a', '/app')], new Map([['m', renamed]]));
  expect(manager.getProject('project_1')).toMatchObject({ updatedAt: 2000, machineMetadata: renamed });
});
