/** Tasks that a machine runs at set times. */
import { z } from 'zod';
import { createMachineReader } from '@/loading/machineReader';
import {
  listOf,
  numberOrNull,
  optionalFlag,
  optionalNumber,
  optionalText,
  readRows,
  textOrNull,
} from '@/utils/lenient';
import type { RpcParams } from '../socket/localHost';
import { askMachine, askMachineForList, foldFailure, refusal, throwIfRefused, withPayload } from './envelope';
import { LIST_RPC_OMIT } from './listRpcProjection';
import { createdFromNow, withLookUp } from './withLookUp';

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

export async function machineListScheduledTasks(machineId: string): Promise<ScheduledTask[]> {
  const omit = LIST_RPC_OMIT['list-scheduled-tasks'];
  const tasks = await askMachineForList(machineId, 'list-scheduled-tasks', 'tasks', {}, { omit });
  return readRows(tasks, ScheduledTaskSchema);
}

/** The tasks of each machine, for all views that show them. */
export const scheduledTaskLists = createMachineReader<readonly ScheduledTask[]>(
  'scheduled tasks',
  machineListScheduledTasks,
  { freshMs: SCHEDULED_TASKS_FRESH_MS, changedBy: ['norvo:scheduled-tasks-updated'] },
);

export const {
  read: readScheduledTasks,
  cached: cachedScheduledTasks,
  invalidate: invalidateScheduledTasks,
  subscribe: subscribeScheduledTasks,
} = scheduledTaskLists;

const changeTasks = (machineId: string, method: string, params: RpcParams) =>
  scheduledTaskLists.change(machineId, () => askMachine(machineId, method, params));

/** The task with what lists leave out; null when the machine has none with this id. */
export async function machineGetScheduledTask(machineId: string, id: string): Promise<ScheduledTask | null> {
  const answer = await askMachine(machineId, 'get-scheduled-task', { id });
  return TaskAnswerSchema.parse(throwIfRefused(answer, 'get-scheduled-task failed')).task;
}

export function machineCreateScheduledTask(machineId: string, task: RpcParams) {
  const known = new Set(scheduledTaskLists.cached(machineId)?.map(({ id }) => id));
  const isNew = createdFromNow(machineId, known);
  const create = () => askMachine(machineId, 'create-scheduled-task', task);
  const find = async () => {
    const tasks = await machineListScheduledTasks(machineId);
    const created = tasks.find(({ id, created_at }) => isNew(id, created_at));
    return created && { success: true, task: created };
  };
  return withPayload(
    scheduledTaskLists.change(machineId, () => withLookUp(create, find)),
    TaskAnswerSchema,
  );
}

export const machineUpdateScheduledTask = (machineId: string, id: string, changes: RpcParams) =>
  foldFailure(() => changeTasks(machineId, 'update-scheduled-task', { ...changes, id }), refusal);

export const machineDeleteScheduledTask = (machineId: string, id: string) =>
  changeTasks(machineId, 'delete-scheduled-task', { id });

export const machineSetScheduledTaskStatus = (machineId: string, id: string, status: ScheduledTaskStatus) =>
  changeTasks(machineId, 'set-scheduled-task-status', { id, status });

export const machineToggleScheduledTask = (machineId: string, id: string, enabled: boolean) =>
  machineSetScheduledTaskStatus(machineId, id, enabled ? 'active' : 'paused');

/** `sessionId` is the conversation of the run that it starts. */
export const machineRunScheduledTaskNow = (machineId: string, id: string) =>
  withPayload(
    foldFailure(() => changeTasks(machineId, 'run-scheduled-task-now', { id }), refusal),
    RunAnswerSchema,
  );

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
