/*
 * Runs folder paths through resolution and then worktree coalescing, the same order in which the
 * progress cards get their project, and compares only the fields that a row names.
 */
import { expect, test } from 'vitest';
import { coalesceProgressRepoRoot, resolveCanonicalWorkspaceRoot } from './workspaceRoots';

const homeDir = '/srv/ann';

// The name '~/code/app-wt-3f9a' loses '-wt-3f9a' and becomes '~/code/app'. '/private/TMP/x' is
// temporary because that pattern ignores case.
test.each([
  ['/srv/ann/code/app/', { repoKey: '~/code/app', repoName: 'app', repoOpenPath: '/srv/ann/code/app' }],
  [
    '/srv/ann/code/app/.norvo/worktrees/fix-login/src',
    { repoKey: '~/code/app', repoOpenPath: '/srv/ann/code/app' },
  ],
  ['~/code/app/.norvo-dev/worktrees/x', { repoKey: '~/code/app' }],
  ['~/code/app-wt-3f9a', { repoKey: '~/code/app', repoName: 'app' }],
  [
    'C:\\Users\\ann\\code\\tool-rel-2.1',
    { repoKey: '~/code/tool', repoOpenPath: 'C:\\Users\\ann\\code\\tool' },
  ],
  ['/opt/site', { repoKey: '/opt/site', isGeneralFallback: false }],
  ['/srv/ann', { isGeneralFallback: true }],
  ['/private/TMP/x', { isGeneralFallback: true }],
  ['/srv/ann/.Norvo-dev/logs', { isGeneralFallback: true }],
  ['/srv/ann/.config', { isGeneralFallback: false }],
  [' / ', { isGeneralFallback: true }],
])('the project of %s', (workdir, project) => {
  expect(coalesceProgressRepoRoot(resolveCanonicalWorkspaceRoot({ workdir, homeDir }))).toMatchObject(
    project,
  );
});

test('a folder on another machine can not be opened from here', () => {
  // The machine name makes the open path null when the folder is resolved, and coalescing must
  // keep that null while it still cuts '-wt-1' from the key.
  const root = resolveCanonicalWorkspaceRoot({ workdir: '/opt/site-wt-1', machine: 'mini' });
  expect(coalesceProgressRepoRoot(root)).toMatchObject({ repoKey: '/opt/site', repoOpenPath: null });
});
