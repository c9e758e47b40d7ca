/*
 * Checks the functions on the list of opened folders: which spellings count as one folder, and how
 * adding, removing and ordering treat them. Where nothing changes, `toBe` asks for the very same
 * list, so that a caller can tell this by reference.
 */
import { expect, test } from 'vitest';
import {
  addThreadProject,
  orderThreadProjects,
  removeThreadProject,
  threadProjectKey,
} from './threadProjects';

const HOME = '/home/ada';
const project = (workdir: string, machineId = 'm') => ({ machineId, workdir, createdAt: 1, updatedAt: 1 });

test.each([
  ['/home/ada/app', '~/app/ '],
  ['/home/ada/', '~'],
  ['/srv/app//', '/srv/app'],
])('%j and %j are the same folder', (one, other) => {
  expect(threadProjectKey(one, HOME)).toBe(threadProjectKey(other, HOME));
});

test('a folder is added once for each machine, as it was written', () => {
  // `/app` is known on `m` but not on `other`, so it is added there, without the spaces around it.
  const projects = addThreadProject([project('/app')], 'other', ' /app ', 5);
  expect(projects[1]).toEqual({ machineId: 'other', workdir: '/app', createdAt: 5, updatedAt: 5 });
  expect(addThreadProject(projects, 'other', '/app', 6)).toBe(projects);
  expect(addThreadProject(projects, 'other', '  ', 6)).toBe(projects);
});

test('a folder is removed however it is written, and only from its machine', () => {
  const projects = [project('/home/ada/app'), project('/home/ada/app', 'other'), project('~/app/')];
  // The first and the third project are one folder in two spellings, so both go.
  expect(removeThreadProject(projects, 'm', '~/app', HOME)).toEqual([projects[1]]);
  expect(removeThreadProject(projects, 'm', '/elsewhere', HOME)).toBe(projects);
});

test("the user's order applies to known folders and adds new ones", () => {
  const projects = [
    project('/a'),
    project('/b', 'other'),
    { ...project('~/c'), manualOrder: 0 },
    project('/d'),
  ];
  // The place in this list is the order: `~/c` gets 0, `/new/` 2 and `/a` 3. The blank entry at 1
  // and the repeated `/new` at 4 are skipped without closing the gaps.
  const ordered = orderThreadProjects(projects, 'm', ['/home/ada/c/', ' ', ' /new/', '/a', '/new'], HOME, 7);
  // The array itself isn't sorted. `/b` belongs to another machine and `/d` isn't listed, so both
  // stay as they were, and the new folder comes last.
  expect(ordered).toEqual([
    { ...project('/a'), manualOrder: 3 },
    projects[1],
    projects[2],
    projects[3],
    { machineId: 'm', workdir: '/new/', createdAt: 7, updatedAt: 7, manualOrder: 2 },
  ]);
  expect(ordered[2]).toBe(projects[2]);
});
