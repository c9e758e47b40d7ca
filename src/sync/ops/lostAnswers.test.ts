/** What the local platform's machine creates, although its answers are lost. */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { noteTime } from '@/utils/otherClocks';
import { isUnansweredChange, UnansweredChange } from '@/utils/rpcError';
import { startTestMachine, type TestMachine } from '../../../local-platform/machine/testMachine';
import { apiSocket } from '../apiSocket';
import { storage } from '../store/storage';
import { machineAddMCPServer, machineToggleMCPServer, mcpServerLists } from './mcpServers';
import { machineCreateScheduledTask, machineListScheduledTasks, scheduledTaskLists } from './scheduledTasks';
import { machineListSessionsOrThrow } from './sessionLists';
import { machineCreateForkThreadDetailed, machineCreateThread, machineSpawnNewSession } from './sessionSpawn';
import { machineWobbaCreate, machineWobbaList, machineWobbaTaskCreate, machineWobbaThreads } from './wobbas';

// Vitest lifts this call above the imports, so the modules under test get a pause that resolves at
// once.
vi.mock('@/utils/pause', () => ({ pause: async () => {} }));

let local: TestMachine;
/**
 * The operation whose answer gets lost. It is not reset between tests, so a test that first needs
 * an answer from the same operation has to clear it.
 */
let lost = '';
/** Whether the lost operation still reached the machine. */
let arrives = true;

beforeAll(async () => {
  local = await startTestMachine();
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(async (_machine, method, params) => {
    if (method !== lost) return local.onMachine(method, params);
    // The machine does the work, but its answer is dropped, and so is a failure. The caller gets
    // the same error below whether or not the operation arrived.
    if (arrives) await local.onMachine(method, params).catch(() => {});
    throw new UnansweredChange('operation has timed out');
  });
});
beforeEach(() => {
  arrives = true;
});
afterAll(() => local.end());

/** What the machine had before is older than what the app is about to ask for. */
async function passTime() {
  // The end of the sleep becomes a flag, because until waits for a condition and not for a
  // promise.
  let isOver = false;
  void local.clock.sleep(60_000).then(() => {
    isOver = true;
  });
  await local.clock.until(() => isOver);
  // The noted time lies between old and new. If the sleep starts at 0 and ends at 60,000, it is
  // 30,000: later than all the machine had before, earlier than what is created next.
  noteTime('m', local.clock.now() - 30_000);
}

/**
 * The caller chooses this id, so the table below can name the new server although adding one
 * reports only success.
 */
const notes = {
  id: 'notes',
  name: 'Notes',
  enabled: true,
  protocol: 'legacy',
  transport: { type: 'stdio', command: 'notes' },
} as const;
const basil = { name: 'Basil', color: '#123456', memoryMode: 'shared' } as const;
const rent = { task_prompt: 'Pay the rent', schedule: { kind: 'cron', expr: '0 9 * * *' } };
const place = { machineId: 'm', directory: '~/garden-planner' };

const sessions = async () => (await machineListSessionsOrThrow('m')).map(({ id }) => id);
const tasks = async () => (await machineListScheduledTasks('m')).map(({ id }) => id);
const servers = async () => (await mcpServerLists.read('m')).map(({ id }) => id);
const personas = async () => (await machineWobbaList('m')).map(({ id }) => id);
const threads = async () =>
  (await machineWobbaThreads('m', 'clover')).threads.map(({ threadId }) => threadId);

// Each row names the operation to lose, the list in which its result must turn up, and a call that
// returns the id the app settled on.
test.each<[method: string, list: () => Promise<string[]>, create: () => Promise<string | undefined>]>([
  ['spawn-pellu-session', sessions, async () => (await machineSpawnNewSession(place)).sessionId],
  ['create-thread', sessions, async () => (await machineCreateThread('m', { workdir: '~/pond' }))?.id],
  [
    'create-fork-thread',
    sessions,
    async () => (await machineCreateForkThreadDetailed('m', 'clover-main')).session?.id,
  ],
  ['create-scheduled-task', tasks, async () => (await machineCreateScheduledTask('m', rent)).task?.id],
  ['add-mcp-server', servers, async () => ((await machineAddMCPServer('m', notes)).success ? 'notes' : '')],
  ['wobba-create', personas, async () => (await machineWobbaCreate('m', basil)).id],
  [
    'wobba-task-create',
    threads,
    async () =>
      (await machineWobbaTaskCreate('m', { wobbaId: 'clover', projectDir: `${local.folder}/beds` })).threadId,
  ],
])('what %s has created is found', async (method, list, create) => {
  // Must come before the create, or entries the machine already had could be as recent as the new
  // one.
  await passTime();
  const before = await list();
  lost = method;
  const created = await create();
  // Exactly one new id may appear, and it must be the returned one. A request that was sent again
  // and created a second entry would fail here, as would a create that returns no id.
  expect((await list()).filter((id) => !before.includes(id))).toEqual([created]);
});

test('any other change is left to the user to look at, and the views read its list again', async () => {
  const changed = vi.fn();
  // Subscribed before the change, so that the notification is seen even though the toggle ends in
  // an error.
  const stop = mcpServerLists.subscribe('m', changed);
  lost = 'toggle-mcp-server';
  expect(isUnansweredChange((await machineToggleMCPServer('m', 'notes', false)).error)).toBe(true);
  expect(changed).toHaveBeenCalled();
  stop();
});

// Each create runs twice with the same arguments, so the content of the earlier result can't tell
// it from the one that was asked for.
test.each<[method: string, create: () => Promise<unknown>]>([
  ['create-thread', () => machineCreateThread('m', {})],
  ['create-scheduled-task', () => machineCreateScheduledTask('m', rent)],
  [
    'wobba-task-create',
    () => machineWobbaTaskCreate('m', { wobbaId: 'clover', projectDir: `${local.folder}/beds` }),
  ],
])(
  'where %s never arrived, what was created a moment earlier is not taken for it',
  async (method, create) => {
    // The first create is answered normally. No time passes after it, so its age alone doesn't
    // rule it out either.
    lost = '';
    await create();
    // The app takes in the sessions and tasks that exist by now, including what the first create
    // made, before the second request goes out.
    storage.getState().applySessions(await machineListSessionsOrThrow('m'));
    await scheduledTaskLists.read('m');
    lost = method;
    arrives = false;
    // Only a rejection with an unanswered change gives true here. Had the earlier entry been taken
    // for the new one, the create would resolve with a result and the check would fail.
    expect(await create().catch(isUnansweredChange)).toBe(true);
  },
);
