/** Tasks that a machine runs at set times. */
import { z } from 'zod';
import { createMachineReader } from '@/loading/machineReader';
import { isJsonObject } from '@/utils/json';
import {
  listOf,
  numberOrNull,
  optionalFlag,
  optionalNumber,
  optionalText,
  readRows,
  textOrNull,
} from '@/utils/lenient';
import { plainDataEqual } from '@/utils/plainDataEqual';
import type { RpcParams } from '../socket/localHost';
import { askOnce, changeListed, type Operation } from './confirmChange';
import { askMachine, askMachineForList, foldFailure, refusal, throwIfRefused, withPayload } from './envelope';
import { LIST_RPC_OMIT } from './listRpcProjection';

const OutcomeSchema = z.looseObject({
  /** The conversation of that run. */
  session_id: optionalText,
  /** Set on a run that only tried whether there was anything to do. */
  probe_result: z.unknown().optional(),
  errored: optionalFlag,
  /** The user has been notified of the error. */
  reported: optionalFlag,
  /** Left out of lists. */
  summary: optionalText,
});

const ScheduleSchema = z.discriminatedUnion('kind', [
  /** Minute, hour, day of the month, month and weekday, of which 0 is Sunday. */
  z.object({ kind: z.literal('cron'), expr: z.string() }),
  z.object({ kind: z.literal('every'), every_seconds: z.number(), anchor: z.unknown().optional() }),
  /** A local date and time without an offset. */
  z.object({ kind: z.literal('at'), at: z.string() }),
  /** Runs only when somebody starts it. */
  z.object({ kind: z.literal('manual') }),
  /** A kind that only newer machines know. */
  z.object({ kind: z.literal('unknown') }),
]);

/** All times are epoch ms. */
const StateSchema = z.looseObject({
  running_since: numberOrNull.optional(),
  next_run_at: numberOrNull.optional(),
  last_run_at: numberOrNull.optional(),
  /** "success", "failed" or "running". */
  last_status: textOrNull.optional(),
  /** May name the conversation of the run. */
  last_result_summary: textOrNull.optional(),
  /** Failed runs in a row. */
  consecutive_errors: optionalNumber,
  total_runs: optionalNumber,
  /** The outcomes of its runs, oldest first. */
  outcomes: listOf(OutcomeSchema),
});

const ScheduledTaskSchema = z.looseObject({
  id: z.string(),
  name: z.string().catch(''),
  /** The zone in which its dates are shown. */
  timezone: optionalText,
  /** The project in which it runs. */
  workdir: optionalText,
  schedule: ScheduleSchema.catch({ kind: 'unknown' }),
  /** The model and its effort; without them the machine's own. */
  profile_id: optionalText,
  reasoning_effort: optionalText,
  /** "standalone", "loop" (within a conversation) or "script". */
  task_type: optionalText,
  /** The task is deleted after its only run. */
  delete_after_run: optionalFlag,
  /** The conversation that it belongs to. */
  session_id: optionalText,
  created_at: optionalNumber,
  updated_at: optionalNumber,
  /** Missing on older machines, which send only `enabled`. */
  status: optionalText,
  enabled: optionalFlag,
  /** Left out of lists. */
  task_prompt: optionalText,
  state: StateSchema.catch({ outcomes: [] }),
});

export type ScheduledTask = z.infer<typeof ScheduledTaskSchema>;
export type ScheduledTaskSchedule = ScheduledTask['schedule'];
export type ScheduledTaskOutcome = z.infer<typeof OutcomeSchema>;

export const SCHEDULED_TASKS_FRESH_MS = 20_000;

export type ScheduledTaskStatus = 'active' | 'paused' | 'completed';

const TaskAnswerSchema = z.object({ task: ScheduledTaskSchema.nullable().catch(null) });
const RunAnswerSchema = z.object({ sessionId: optionalText });

export async function machineListScheduledTasksStrict(machineId: string): Promise<ScheduledTask[]> {
  const omit = LIST_RPC_OMIT['list-scheduled-tasks'];
  const tasks = await askMachineForList(machineId, 'list-scheduled-tasks', 'tasks', {}, { omit });
  return readRows(tasks, ScheduledTaskSchema);
}

/** The tasks of each machine, for all views that show them. */
export const scheduledTaskLists = createMachineReader<readonly ScheduledTask[]>(
  'scheduled tasks',
  machineListScheduledTasksStrict,
  { freshMs: SCHEDULED_TASKS_FRESH_MS, changedBy: ['norvo:scheduled-tasks-updated'] },
);

export const {
  read: readScheduledTasks,
  cached: cachedScheduledTasks,
  invalidate: invalidateScheduledTasks,
  subscribe: subscribeScheduledTasks,
} = scheduledTaskLists;

/** If the answer is lost, `isDone` gets the task as the machine lists it now, and as it was known before. */
const changeTask = (
  machineId: string,
  operation: Operation,
  params: RpcParams & { id: string },
  isDone: (task: ScheduledTask | undefined, before: ScheduledTask | undefined) => boolean,
) => {
  const find = (tasks: readonly ScheduledTask[] = []) => tasks.find(({ id }) => id === params.id);
  return changeListed(scheduledTaskLists, machineId, operation, params, (tasks, before) =>
    isDone(find(tasks), find(before)),
  );
};

/** The prompts of all tasks by their ids. Lists leave them out, since they may be long. */
export async function machineListScheduledTaskPrompts(
  machineId: string,
): Promise<ReadonlyMap<string, string>> {
  const tasks = await listWithPrompts(machineId);
  return new Map(tasks.map(({ id, task_prompt = '' }) => [id, task_prompt]));
}

async function listWithPrompts(machineId: string): Promise<ScheduledTask[]> {
  const omit = LIST_RPC_OMIT['list-scheduled-tasks'].filter((path) => path !== 'tasks[].task_prompt');
  const tasks = await askMachineForList(machineId, 'list-scheduled-tasks', 'tasks', {}, { omit });
  return readRows(tasks, ScheduledTaskSchema);
}

export const machineListScheduledTasks = (machineId: string): Promise<ScheduledTask[]> =>
  foldFailure(
    () => machineListScheduledTasksStrict(machineId),
    () => [],
  );

/** The task with what lists leave out; null when the machine has none with this id. */
export async function machineGetScheduledTask(machineId: string, id: string): Promise<ScheduledTask | null> {
  const answer = await askMachine(machineId, 'get-scheduled-task', { id });
  return TaskAnswerSchema.parse(throwIfRefused(answer, 'get-scheduled-task failed')).task;
}

/** If the answer is lost, the new task is recognised by its prompt. */
export function machineCreateScheduledTask(machineId: string, task: RpcParams) {
  // Without an earlier list, an old task with the same prompt could be taken for the new one.
  const before = cachedScheduledTasks(machineId);
  const findCreated = async () => {
    const created = (before ? await listWithPrompts(machineId) : []).find(
      ({ id, task_prompt }) => task_prompt === task.task_prompt && !before?.some((known) => known.id === id),
    );
    return created && { success: true, task: created };
  };
  const create = () => askOnce(machineId, 'create-scheduled-task', task, findCreated);
  return withPayload(scheduledTaskLists.change(machineId, create), TaskAnswerSchema);
}

export function machineUpdateScheduledTask(machineId: string, id: string, changes: RpcParams) {
  // Lists leave out the prompt.
  const findUpdated = async () =>
    hasStored(await machineGetScheduledTask(machineId, id), changes) && { success: true };
  const update = () => askOnce(machineId, 'update-scheduled-task', { ...changes, id }, findUpdated);
  return foldFailure(() => scheduledTaskLists.change(machineId, update), refusal);
}

export const machineDeleteScheduledTask = (machineId: string, id: string) =>
  changeTask(machineId, { removal: 'delete-scheduled-task' }, { id }, (task) => !task);

export const machineSetScheduledTaskStatus = (machineId: string, id: string, status: ScheduledTaskStatus) =>
  changeTask(
    machineId,
    'set-scheduled-task-status',
    { id, status },
    (task) => !!task && taskStatusOf(task) === status,
  );

export const machineToggleScheduledTask = (machineId: string, id: string, enabled: boolean) =>
  machineSetScheduledTaskStatus(machineId, id, enabled ? 'active' : 'paused');

/** `sessionId` is the conversation of the run that it starts, unless the answer was lost. */
export const machineRunScheduledTaskNow = (machineId: string, id: string) =>
  withPayload(
    foldFailure(() => changeTask(machineId, 'run-scheduled-task-now', { id }, hasRunSince), refusal),
    RunAnswerSchema,
  );

/** Machines keep an empty field as an empty text, as null or not at all, and may add fields. */
function hasStored(stored: unknown, sent: unknown): boolean {
  return isJsonObject(stored) && isJsonObject(sent)
    ? Object.entries(sent).every(([field, value]) => hasStored(stored[field], value))
    : plainDataEqual(stored || null, sent || null);
}

function hasRunSince(task: ScheduledTask | undefined, before: ScheduledTask | undefined): boolean {
  if (!task) return false;
  const { running_since, total_runs } = task.state;
  if (running_since) return running_since !== before?.state.running_since;
  // A run that was under way before has only ended.
  return !!before && !before.state.running_since && total_runs !== before.state.total_runs;
}

export function taskStatusOf({ status, enabled }: Pick<ScheduledTask, 'status' | 'enabled'>): string {
  return status || (enabled === false ? 'paused' : 'active');
}

/** Whether it runs no more, unless somebody reopens it. */
export function isTaskOver(task: Pick<ScheduledTask, 'status' | 'enabled'>): boolean {
  return ['completed', 'expired'].includes(taskStatusOf(task));
}

/** The conversation of the newest real run. */
export function taskLastSessionId(
  state: Pick<ScheduledTask['state'], 'outcomes'> | undefined,
): string | null {
  return state?.outcomes.findLast(({ probe_result }) => !probe_result)?.session_id ?? null;
}
