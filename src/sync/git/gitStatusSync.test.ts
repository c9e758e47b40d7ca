/*
 * Runs `GitStatusSync` with a fake command runner and reads the outcome from the shared storage.
 * The runner records each call, waits at a gate, then picks its answer by a part of the command.
 * Sessions "a" and "b" share a folder and thus a project and a loop, while "c" has its own folder.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { CommandResult } from '../ops/sessionFiles';
import { getSessionProjectGitStatus } from '../projects/projects';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { GitStatusSync } from './gitStatusSync';

const onCommand = vi.fn();
let answers: Record<string, Partial<CommandResult>>;
/** Lets the commands of a run answer. */
let release: () => void;
/**
 * A pending promise here holds every command, so a test can change things while a read is under
 * way.
 */
let gate: Promise<void>;

const run = async (sessionId: string, { command }: { command: string }) => {
  onCommand(sessionId, command);
  await gate;
  // A command without an entry succeeds with empty output, which is how the repository probe
  // passes by default.
  const found = Object.entries(answers).find(([part]) => command.includes(part));
  return { success: true, stdout: '', stderr: '', exitCode: 0, ...found?.[1] };
};
const session = (id: string, path: string) =>
  sessionRow({ id, metadata: { path, host: 'h', machineId: 'm' } });
const state = () => storage.getState();
const statusOf = (id: string) => getSessionProjectGitStatus(state(), id);
/**
 * A read begins with one `rev-parse`, so these calls show how many reads began and through which
 * session.
 */
const runsOf = () =>
  onCommand.mock.calls.filter(([, command]) => command.includes('rev-parse')).map(([id]) => id);

let sync: GitStatusSync;
beforeEach(() => {
  vi.clearAllMocks();
  answers = {
    'git status': { stdout: '# branch.head main\n' },
    'git diff --numstat': { stdout: '2\t1\ta' },
    'git diff --cached': { success: false },
  };
  gate = Promise.resolve();
  state().applySessions([session('a', '/app'), session('b', '/app'), session('c', '/other')]);
  sync = new GitStatusSync(run);
});

it('reads a folder once for all its conversations, and once more for requests that came meanwhile', async () => {
  gate = new Promise((resolve) => {
    release = resolve;
  });
  const loop = sync.getSync('a');
  expect(sync.getSync('b')).toBe(loop);
  const first = loop.invalidateAndAwait();
  // The first read must have begun, or the requests below would not arrive in the middle of it.
  await vi.waitFor(() => expect(onCommand).toHaveBeenCalled());
  for (let count = 0; count < 5; count += 1) sync.invalidate('b');
  sync.invalidate('c');
  release();
  await first;
  await loop.awaitQueue();
  // Five requests lead to one further read. Both go through "b", which asked last, and "c" was
  // never registered, so its request does nothing.
  expect(runsOf()).toEqual(['b', 'b']);
  expect(statusOf('b')).toMatchObject({
    branch: 'main',
    unstagedLinesAdded: 2,
    stagedLinesAdded: 0,
  });
});

it('forgets the status where there is no repository, and keeps it when git fails', async () => {
  const loop = sync.getSync('a');
  await loop.invalidateAndAwait();
  // A failed status leaves the stored one alone, whereas a failed probe, below, clears it for the
  // whole project.
  answers['git status'] = { success: false };
  await loop.invalidateAndAwait();
  expect(statusOf('a')?.branch).toBe('main');
  answers['rev-parse'] = { exitCode: 128 };
  await loop.invalidateAndAwait();
  expect([statusOf('a'), statusOf('b')]).toEqual([null, null]);
});

it('drops the status of a folder that the conversation has left', async () => {
  gate = new Promise((resolve) => {
    release = resolve;
  });
  const done = sync.getSync('a').invalidateAndAwait();
  await vi.waitFor(() => expect(onCommand).toHaveBeenCalled());
  // The move happens before the commands answer, so the result no longer belongs to the session's
  // project and is discarded.
  state().applySessions([session('a', '/moved')]);
  release();
  await done;
  expect(statusOf('a')).toBeNull();

  await sync.getSync('a').invalidateAndAwait();
  expect(statusOf('a')?.branch).toBe('main');
  expect(statusOf('b')).toBeNull();
});

it('goes on without the conversation that began, and ends with the last one', async () => {
  sync.getSync('a');
  sync.getSync('b');
  sync.stop('a');
  // "a" is no longer registered, so this has no effect; the loop lives on for "b".
  sync.invalidate('a');
  sync.invalidate('b');
  await vi.waitFor(() => expect(runsOf()).toEqual(['b']));
  const loop = sync.getSync('b');
  // With its last session gone the loop is stopped, and waiting on it must end without another
  // read.
  sync.stop('b');
  await loop.invalidateAndAwait();
  expect(runsOf()).toEqual(['b']);
});
