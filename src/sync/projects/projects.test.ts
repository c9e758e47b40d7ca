/*
 * Checks how projects follow from the sessions and git statuses in the store. The tests write
 * through the store's own actions and read the result back through the selectors, which take the
 * current state as their argument. Every test starts from the initial state with the clock at
 * 1000.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { getProjectForSession, getProjects, getSessionProjectGitStatus } from './projects';

const session = (id: string, path: string, change: { machineId?: string; updatedAt?: number } = {}) => {
  const { machineId = 'm', updatedAt = 1 } = change;
  return sessionRow({ id, updatedAt, metadata: { path, machineId, host: 'host' } });
};

const state = storage.getState;
const projects = () => getProjects(state());
const sessionsByProject = () => projects().map(({ sessionIds }) => sessionIds);

beforeEach(() => {
  vi.useFakeTimers({ now: 1000 });
  // With true the state is replaced and not merged, so no session of an earlier test remains.
  storage.setState(storage.getInitialState(), true);
});

test('sessions form a project for each machine and folder, and leave it with their folder', () => {
  const { applySessions, deleteSession } = state();
  applySessions([
    session('a', '/app'),
    session('b', '/app'),
    session('c', '/app', { machineId: 'other' }),
    session('d', ''),
    sessionRow({ id: 'e', metadata: null }),
  ]);
  expect(sessionsByProject()).toEqual([['a', 'b'], ['c']]);
  expect(getProjectForSession(state(), 'd')).toBeNull();

  // Only b is passed, and a keeps its project: sessions that are not in the list stay in the
  // store.
  applySessions([session('b', '/moved')]);
  deleteSession('c');
  expect(sessionsByProject()).toEqual([['a'], ['b']]);
  expect(getProjectForSession(state(), 'b')?.key).toEqual({ machineId: 'm', path: '/moved' });
});

test('the project whose git status was read last stands first, also where there is no repository', () => {
  const { applySessions, applyGitStatus } = state();
  applySessions([session('a', '/one'), session('b', '/two'), session('c', '/two')]);
  applyGitStatus('b', null);
  // An id without a session adds no project and doesn't disturb the order.
  applyGitStatus('nobody', null);
  expect(sessionsByProject()).toEqual([['b', 'c'], ['a']]);
  expect(getSessionProjectGitStatus(state(), 'c')).toBeNull();
});

test('a change that leaves the projects as they are returns the same list', () => {
  const { applySessions, applyGitStatus } = state();
  applySessions([session('a', '/one'), session('b', '/two')]);
  applyGitStatus('a', null);
  const before = projects();
  applySessions([session('b', '/two', { updatedAt: 9 })]);
  applyGitStatus('a', null);
  // toBe compares the reference: neither a later updatedAt nor a repeated status may produce a new
  // list.
  expect(projects()).toBe(before);
});
