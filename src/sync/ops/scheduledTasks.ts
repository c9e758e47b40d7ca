/** Tasks that a machine runs at set times. */
import { z } from 'zod';
import { listOf, optionalFlag, optionalText, readRows } from '@/utils/lenient';
import type { RpcParams } from '../socket/localHost';
import { askMachine, askMachineForList, foldFailure, refusal, throwIfRefused } from './envelope';
import { LIST_RPC_OMIT } from './listRpcProjection';
import { withPayload } from './payload';

const OutcomeSchema = z.looseObject({
  /** The conversation of that run. */
  session_id: optionalText,
  /** Set on a run that only tried whether there was anything to do. */
  probe_result: z.unknown().optional(),
  /** Left out of lists. */
  summary: optionalText,
});

const ScheduledTaskSchema = z.looseObject({
  id: z.string(),
  /** Missing on older machines, where `enabled` alone tells. */
  status: optionalText,
  enabled: optionalFlag,
  /** Left out of lists. */
  task_prompt: optionalText,
  /** The outcomes of the runs, oldest first. */
  state: z.looseObject({ outcomes: listOf(OutcomeSchema) }).catch({ outcomes: [] }),
});

export type ScheduledTask = z.infer<typeof ScheduledTaskSchema>;

export type ScheduledTaskStatus = 'active' | 'paused' | 'completed';

const TaskAnswerSchema = z.object({ task: ScheduledTaskSchema.nullable().catch(null) });
const RunAnswerSchema = z.object({ sessionId: optionalText });

export async function machineListScheduledTasksStrict(machineId: string): Promise<ScheduledTask[]> {
  const omit = LIST_RPC_OMIT['list-scheduled-tasks'];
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

export const machineCreateScheduledTask = (machineId: string, task: RpcParams) =>
  withPayload(askMachine(machineId, 'create-scheduled-task', task), TaskAnswerSchema);

export const machineUpdateScheduledTask = (machineId: string, id: string, changes: RpcParams) =>
  foldFailure(() => askMachine(machineId, 'update-scheduled-task', { ...changes, id }), refusal);

export const machineDeleteScheduledTask = (machineId: string, id: string) =>
  askMachine(machineId, 'delete-scheduled-task', { id });

export const machineSetScheduledTaskStatus = (machineId: string, id: string, status: ScheduledTaskStatus) =>
  askMachine(machineId, 'set-scheduled-task-status', { id, status });

export const machineToggleScheduledTask = (machineId: string, id: string, enabled: boolean) =>
  machineSetScheduledTaskStatus(machineId, id, enabled ? 'active' : 'paused');

/** `sessionId` is the conversation of the run that it starts. */
export const machineRunScheduledTaskNow = (machineId: string, id: string) =>
  withPayload(
    foldFailure(() => askMachine(machineId, 'run-scheduled-task-now', { id }), refusal),
    RunAnswerSchema,
  );

export function taskStatusOf({ status, enabled }: Pick<ScheduledTask, 'status' | 'enabled'>): string {
  return status || (enabled === false ? 'paused' : 'active');
}

/** The conversation of the newest real run. */
export function taskLastSessionId(
  state: Pick<ScheduledTask['state'], 'outcomes'> | undefined,
): string | null {
  return state?.outcomes.findLast(({ probe_result }) => !probe_result)?.session_id ?? null;
}
