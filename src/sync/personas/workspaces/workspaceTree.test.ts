/*
 * Checks the way from a persona's tool calls and threads to its folder groups: which folder a call
 * touches, how touches merge, how groups are ordered and marked as missing, and which paths a
 * search sees. No home directory is passed, so keys such as '~/app' depend on the folding
 * recognising a home folder from the path alone.
 */
import { expect, test } from 'vitest';
import { toolCall } from '../../transcript/items/displayMessages.fixture';
import { ROOT, thread, XENA } from '../personas.fixture';
import type { WobbaThread } from '../wobbaRecords';
import { extractTouchedWorkspacesFromMessages } from './touchedWorkspaces';
import {
  buildWorkspaceTreeGroups,
  collectWobbaSearchablePaths,
  shouldShowWorkspaceAggregationOnboarding,
} from './workspaceTree';

const APP = '/Users/ann/code/app';

// A file outside the working folder is placed by its path: 'projects' holds projects, so two
// levels below home are kept, while 'notes' is itself the project. A file directly in home or in
// the root gives nothing. A shell call counts its workdir but not its cwd, and skips output
// entries that aren't strings.
test.each([
  ['Edit', { file_path: 'src/a.txt', workdir: APP }, [APP, 'src/a.txt']],
  ['write', { path: './a.txt', cwd: `${APP}/` }, [APP, 'a.txt']],
  ['edit', { filePath: '/Users/ann/projects/site/docs/x.md' }, ['/Users/ann/projects/site', 'docs/x.md']],
  ['edit', { file_path: '/Users/ann/notes/x.md', workdir: '/tmp' }, ['/Users/ann/notes', 'x.md']],
  ['edit', { file_path: '/Users/ann/notes.md' }, null],
  ['write', { file_path: '/srv/data/out.txt' }, ['/srv/data', 'out.txt']],
  ['write', { file_path: '/out.txt' }, null],
  ['write', { file_path: 'out.txt' }, null],
  ['shell', { workdir: APP, output_files: [7, 'dist/b.js'] }, [APP, 'dist/b.js']],
  ['shell', { cwd: APP }, null],
  ['read', { file_path: `${APP}/a.txt` }, null],
])('the folder that %s touches with %j', (name, input, expected) => {
  const [touched] = extractTouchedWorkspacesFromMessages([toolCall('a', { name, input })]);
  expect(touched ? [touched.repoRoot, touched.lastFile] : null).toEqual(expected);
});

test('touches of one folder count together, and the latest names the file', () => {
  const write = (file: string, createdAt: number) =>
    toolCall(file, { name: 'write', input: { file_path: file } }, { createdAt });
  // At equal times the one read later wins, so b replaces a. The older c raises the count to 3 but
  // changes neither file nor time.
  const messages = [write(`${APP}/a`, 5), write(`${APP}/b`, 5), write(`${APP}/c`, 2), write('/srv/d/e', 9)];
  expect(extractTouchedWorkspacesFromMessages(messages)).toMatchObject([
    { repoRoot: '/srv/d' },
    { repoRoot: APP, lastFile: 'b', touchCount: 3, lastTouchedAtMs: 5 },
  ]);
});

const works = (threadId: string, workdir: string, extra: Partial<WobbaThread> = {}): WobbaThread => ({
  ...thread(threadId),
  workdir,
  ...extra,
});

test('groups are sorted by their activity, the one without a folder last', () => {
  const touch = { repoRoot: '/srv/old', touchCount: 5, lastTouchedAtMs: 50, exists: true };
  const groups = buildWorkspaceTreeGroups({
    threads: [
      works('general', '', { status: 'running' }),
      works('done', '/srv/new', { createdAt: 90 }),
      works('open', '/srv/open', { createdAt: 1 }),
    ],
    touchedWorkspaces: [touch],
    messageTouches: [{ ...touch, touchCount: 2, lastFile: 'a' }],
    wobbaWorkdir: '/srv/own',
    openThreadId: 'open',
  });
  // The open thread puts its group first despite an activity of 1; then 90, 50 and 0 decide. The
  // general group stays last although its thread is running.
  expect(groups.map(({ repoKey, currentThreads }) => [repoKey, currentThreads.length])).toEqual([
    ['/srv/open', 1],
    ['/srv/new', 0],
    ['/srv/old', 0],
    ['/srv/own', 0],
    ['__general__', 1],
  ]);
  // Both sources report the same touches, so the count is the larger of 5 and 2, not 7. The times
  // are equal, so the file comes from the message touch, which is merged second.
  expect(groups[2]?.mainTouch).toEqual({ touchCount: 5, lastFile: 'a', lastTouchedAtMs: 50 });
});

test('a folder is missing only while no thread of this computer has found it', () => {
  // The false flag is ignored because the thread names a machine, which leaves this computer's
  // folder unknown, and unknown counts as existing.
  const elsewhere = works('b', '/home/bob/app', { machine: 'mini', workdirExists: false });
  const gone = works('c', '/home/ann/app', { workdirExists: false });
  const there = works('d', '/home/ann/app');
  const group = (...threads: WobbaThread[]) => {
    const [{ repoKey, repoExists, repoOpenPath } = {}] = buildWorkspaceTreeGroups({ threads });
    return [repoKey, repoExists, repoOpenPath];
  };
  // Both homes fold to '~/app', so all three threads share one group. The first local thread
  // supplies the open path, and once a thread has found the folder, a later miss can't undo it.
  expect([
    group(elsewhere),
    group(elsewhere, gone),
    group(elsewhere, gone, there),
    group(there, gone, elsewhere),
  ]).toEqual([
    ['~/app', true, null],
    ['~/app', false, '/home/ann/app'],
    ['~/app', true, '/home/ann/app'],
    ['~/app', true, '/home/ann/app'],
  ]);
});

test('a search finds folders as written and as seen from home; the grouping is explained once there is a group', () => {
  const threads = [works('a', '/tmp/x'), works('b', `${APP}/`), works('c', APP)];
  expect(collectWobbaSearchablePaths({ wobba: { ...ROOT, workdir: '/srv/a' }, threads })).toEqual([
    APP,
    '~/code/app',
  ]);
  // The default persona's own workdir is ignored, so the answer rests on the thread listed for
  // 'xena'.
  const shows = (workdir: string, seen = false) =>
    shouldShowWorkspaceAggregationOnboarding({
      seen,
      wobbas: [{ ...ROOT, workdir }, XENA],
      threadsByWobba: new Map([['xena', [works('a', workdir)]]]),
      touchedWorkspacesByWobba: new Map(),
    });
  expect([shows('/tmp/x'), shows(APP), shows(APP, true)]).toEqual([false, true, false]);
});
