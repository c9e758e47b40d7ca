/** Work that goes on beside a conversation: what a machine reports of it, and how it is stopped. */
import { z } from 'zod';
import { t } from '@/text';
import { asJsonObject, isJsonObject } from '@/utils/json';
import { listOf, optionalNumber, optionalText, textOrNull } from '@/utils/lenient';
import type { RpcParams } from '../socket/localHost';
import { askMachine, foldFailure, type MachineAnswer, refusal, unwrapOrThrow } from './envelope';

export const IN_FLIGHT_WORK_ITEM_STATUSES = ['pending', 'running'] as const;

const text = z.string().catch('');
const recordOrNull = z.record(z.string(), z.unknown()).nullable().catch(null);

const BackgroundWorkItemSchema = z.object({
  id: text,
  kind: z
    .enum(['subagent', 'dag_node', 'scheduled_task', 'scheduled_run', 'task_thread', 'tool_background_task'])
    .catch('tool_background_task'),
  parentThreadId: textOrNull,
  threadId: textOrNull,
  status: z.enum(['pending', 'running', 'completed', 'failed', 'cancelled']).catch('pending'),
  title: text,
  subtitle: textOrNull,
  /** ISO 8601, as is `updatedAt`. */
  createdAt: text,
  updatedAt: text,
  openTarget: recordOrNull,
  stopAction: recordOrNull,
});

export type BackgroundWorkItem = z.infer<typeof BackgroundWorkItemSchema>;

type TaskCategory = 'execution' | 'scheduled_job' | 'background_session';

/** Vendors name the categories in their own ways; a name that is not here means "execution". */
const TASK_CATEGORIES: ReadonlyMap<unknown, TaskCategory> = new Map([
  ['scheduled', 'scheduled_job'],
  ['scheduled_job', 'scheduled_job'],
  ['scheduledJob', 'scheduled_job'],
  ['background_session', 'background_session'],
  ['backgroundSession', 'background_session'],
]);

const BackgroundTaskRecordSchema = z.object({
  taskId: text,
  sessionId: text,
  vendor: text,
  category: z
    .unknown()
    .optional()
    .transform((name) => TASK_CATEGORIES.get(name) ?? 'execution'),
  taskType: z
    .enum([
      'agent',
      'bash',
      'workflow',
      'remote_agent',
      'teammate',
      'scheduled_job',
      'background_session',
      'other',
    ])
    .catch('other'),
  description: optionalText,
  summary: optionalText,
  status: z.enum(['running', 'completed', 'failed', 'cancelled', 'paused', 'unknown']).catch('unknown'),
  /** Epoch ms, as is `completedAt`. */
  startedAt: z.number().catch(0),
  completedAt: optionalNumber,
  toolUseId: optionalText,
  outputFile: optionalText,
  vendorExtra: z.unknown().optional(),
});

export type BackgroundTaskRecord = z.infer<typeof BackgroundTaskRecordSchema>;

const SubAgentsSchema = z.object({
  subagents: listOf(z.record(z.string(), z.unknown())),
  etag: optionalText,
  notModified: z.boolean().catch(false),
});

export type SubAgent = Readonly<Record<string, unknown>>;

/** Machines of every age and vendor report work: whatever comes gives a complete record. */
export function normalizeBackgroundWorkItem(source: unknown): BackgroundWorkItem {
  return BackgroundWorkItemSchema.parse(isJsonObject(source) ? source : {});
}

/** The same for the tasks that a vendor's agent runs by itself. */
export function normalizeBackgroundTaskRecord(source: unknown): BackgroundTaskRecord {
  return BackgroundTaskRecordSchema.parse(isJsonObject(source) ? source : {});
}

export async function machineListWorkItems(
  machineId: string,
  query: RpcParams = {},
  { inFlightOnly = false } = {},
): Promise<BackgroundWorkItem[]> {
  const where = { path: 'data', key: 'status', values: IN_FLIGHT_WORK_ITEM_STATUSES };
  const options = inFlightOnly ? { where } : undefined;
  const answer = await askMachine(machineId, 'list-work-items', query, options);
  const { data } = unwrapOrThrow(answer, 'Failed to list the background work');
  const items: unknown[] = Array.isArray(data) ? data : [];
  return items.filter((item) => !inFlightOnly || isInFlight(item)).map(normalizeBackgroundWorkItem);
}

/** With the `etag` of an earlier answer in the query, `subagents` is null while that answer still holds. */
export async function machineListSubAgentsConditional(
  machineId: string,
  query: RpcParams,
): Promise<{ subagents: SubAgent[] | null; etag?: string }> {
  const answer = await askMachine(machineId, 'list-subagents', query);
  const { subagents, etag, notModified } = SubAgentsSchema.parse(answer);
  return { subagents: notModified ? null : subagents, etag };
}

export function machineListSubAgents(machineId: string, query: RpcParams = {}): Promise<SubAgent[]> {
  return foldFailure(
    async () => (await machineListSubAgentsConditional(machineId, query)).subagents ?? [],
    () => [],
  );
}

/** Returns the run that has to be stopped, or null if the app doesn't support the item's way of stopping. */
export function workItemRunId({ id, stopAction }: BackgroundWorkItem): string | null {
  if (stopAction?.method !== 'stop-run') return null;
  const { runId } = asJsonObject(stopAction.params);
  return typeof runId === 'string' ? runId : id;
}

export const machineStopRun = (machineId: string, runId: string): Promise<MachineAnswer> =>
  foldFailure(() => askMachine(machineId, 'stop-run', { runId }), refusal);

/** A text for the log view in every case: where there is no log, it says why. */
export function machineGetRunLogs(machineId: string, runId: string, lines = 100): Promise<string> {
  const unknownError = t('common.unknownError');
  const logsFailed = (error: string) => t('i18nFinal.logsFailed', { error });
  const read = async () => {
    const { success, error, data } = await askMachine(machineId, 'get-run-logs', { runId, lines });
    if (!success) return logsFailed(error || unknownError);
    return typeof data === 'string' ? data : '';
  };
  return foldFailure(read, logsFailed, unknownError);
}

export const machineMarkNotificationRead = (machineId: string, id: string): Promise<MachineAnswer> =>
  foldFailure(() => askMachine(machineId, 'mark-notification-read', { id }), refusal);

/** Sends a page's answer to the agent that asked for it. */
export const machineTargetPageResponse = (
  machineId: string,
  agentId: string,
  response: unknown,
): Promise<MachineAnswer> =>
  foldFailure(() => askMachine(machineId, 'target-page-response', { agentId, response }), refusal);

/** The steps that the agents of a profile take one after another; null for a profile without any. */
export async function machineGetOrchestrationFlow(
  machineId: string,
  profileId: string,
): Promise<Record<string, unknown> | null> {
  const answer = await askMachine(machineId, 'get-orchestration-flow', { profileId });
  return recordOrNull.parse(unwrapOrThrow(answer, 'get-orchestration-flow failed').flow ?? null);
}

function isInFlight(item: unknown): boolean {
  return isJsonObject(item) && IN_FLIGHT_WORK_ITEM_STATUSES.some((status) => status === item.status);
}
