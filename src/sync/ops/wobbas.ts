/** The agent personas that live on a machine, and the task threads they work in. */
import { z } from 'zod';
import { withoutAnswer } from '@/utils/hiddenValues';
import { lenient, listOf, optionalFlag, optionalNumber, optionalText, readRows } from '@/utils/lenient';
import { plainDataEqual } from '@/utils/plainDataEqual';
import type { RpcParams } from '../socket/localHost';
import { askOnce } from './confirmChange';
import { deletedHere } from './deletedHere';
import {
  askMachine,
  askMachineForList,
  type MachineAnswer,
  requireField,
  throwIfRefused,
  unwrapOrThrow,
  withPayload,
} from './envelope';

const optionalIds = lenient(z.array(z.string()));

/** Further fields stay as the machine sent them. */
export const WobbaSchema = z.looseObject({
  id: z.string().min(1),
  name: z.string().catch(''),
  isDefault: z.boolean().catch(false),
  /** Its current main conversation; empty while it has none. */
  mainThreadId: z.string().catch(''),
  /** Its main conversations, oldest first, the current one among them. */
  continuationChain: optionalIds,
  color: optionalText,
  workdir: optionalText,
  /** The format sorts as text in the order of time. */
  createdAt: optionalText,
  /** The newest message of its main conversation. */
  lastMessagePreview: lenient(z.object({ text: z.string().transform(withoutAnswer), at: z.number() })),
  /** Whether it shares its memory with the machine's other personas. */
  memoryMode: lenient(z.enum(['shared', 'independent'])),
  /** What its conversations begin with. */
  profileId: optionalText,
  reasoningEffort: optionalText,
  permissionMode: optionalText,
});

export type MachineWobba = z.infer<typeof WobbaSchema>;

const WobbaThreadSchema = z.looseObject({
  threadId: z.string(),
  /** Further sessions that belong to the same thread. */
  aliasIds: optionalIds,
  status: z.enum(['running', 'waiting', 'done', 'failed', 'stopped']).catch('running'),
  title: z.string().catch(''),
  agentId: optionalText,
  createdAt: optionalNumber,
  /** How far it got, or what came of it. */
  summary: optionalText,
  /** Shared by the threads that one call has started. */
  groupId: optionalText,
  /** Where it works: the folder, and the label of the machine. */
  workdir: optionalText,
  worktree: optionalText,
  machine: optionalText,
  /** False once the folder is gone. */
  workdirExists: optionalFlag,
});

export type MachineWobbaThread = z.infer<typeof WobbaThreadSchema>;

const TouchedWorkspaceSchema = z.object({
  repoRoot: z.string(),
  /** Relative to `repoRoot`. */
  lastFile: optionalText,
  touchCount: z.number().catch(0),
  lastTouchedAtMs: z.number().catch(0),
  exists: z.boolean().catch(false),
});

/** A folder in which a persona has worked itself. */
export type MachineTouchedWorkspace = z.infer<typeof TouchedWorkspaceSchema>;

const ThreadsSchema = z.object({
  threads: listOf(WobbaThreadSchema),
  touchedWorkspaces: listOf(TouchedWorkspaceSchema),
});
const NewThreadSchema = z.object({ threadId: optionalText, wobbaId: optionalText });
const PlanSchema = z.object({
  items: listOf(z.object({ todoId: z.string(), todoStatus: optionalText })),
  /** Also counts the completed items that the answer leaves out. */
  doneTotal: optionalNumber,
});
const WHOLE_PLAN_ITEMS = 10_000;

export type NewWobba = {
  name: string;
  color: string;
  memoryMode: 'shared' | 'independent';
  /** An absolute path. */
  workdir?: string;
};

export async function machineWobbaList(machineId: string): Promise<MachineWobba[]> {
  return readRows(await askMachineForList(machineId, 'wobba-list', 'wobbas'), WobbaSchema);
}

/** Without an id it opens the machine's default persona. */
export const machineWobbaOpen = async (machineId: string, wobbaId?: string) =>
  readWobba('wobba-open', await askMachine(machineId, 'wobba-open', { wobbaId }));

/** A persona that already had the name must not pass for the new one, so the list is read first. */
export async function machineWobbaCreate(machineId: string, wobba: NewWobba): Promise<MachineWobba> {
  const known = new Set((await machineWobbaList(machineId)).map(({ id }) => id));
  const isNew = ({ id, name }: MachineWobba) => !known.has(id) && name === wobba.name;
  return changeWobba(machineId, 'wobba-create', wobba, isNew);
}

export function machineWobbaUpdate(machineId: string, change: RpcParams & { wobbaId: string }) {
  const { wobbaId, ...fields } = change;
  const isChanged = (wobba: MachineWobba) =>
    wobba.id === wobbaId &&
    Object.entries(fields).every(([field, value]) => plainDataEqual(wobba[field], value));
  return changeWobba(machineId, 'wobba-update', change, isChanged);
}

/** The refusal to delete the default persona holds "wobba_delete_default". */
export async function machineWobbaDelete(machineId: string, wobbaId: string): Promise<void> {
  const find = async () =>
    (await machineWobbaList(machineId)).every(({ id }) => id !== wobbaId) && { success: true };
  deletedHere.add(wobbaId);
  try {
    unwrapOrThrow(
      await askOnce(machineId, { removal: 'wobba-delete' }, { wobbaId }, find),
      'wobba-delete failed',
    );
  } catch (error) {
    deletedHere.delete(wobbaId);
    throw error;
  }
}

export async function machineWobbaThreads(machineId: string, wobbaId: string) {
  const answer = await askMachine(machineId, 'wobba-threads', { wobbaId });
  return ThreadsSchema.parse(unwrapOrThrow(answer, 'wobba-threads failed'));
}

export async function machineWobbaTaskCreate(
  machineId: string,
  task: { wobbaId: string; projectDir: string; firstMessage?: string },
) {
  const { wobbaId, projectDir } = task;
  const readThreads = async () => (await machineWobbaThreads(machineId, wobbaId)).threads;
  const known = new Set((await readThreads()).map(({ threadId }) => threadId));
  const find = async () => {
    const created = (await readThreads()).find(
      ({ threadId, workdir }) => !known.has(threadId) && workdir === projectDir,
    );
    return created && { success: true, threadId: created.threadId, wobbaId };
  };
  return withPayload(askOnce(machineId, 'wobba-task-create', task, find), NewThreadSchema);
}

/** The persona's plan with its threads and cards, and at most this many of the items that are done. */
export const machineWobbaWorkItems = (machineId: string, wobbaId: string, doneLimit: number) =>
  askMachine(machineId, 'wobba-work-items', { wobbaId, includeDone: true, doneLimit });

/** One page of the items that the answer above leaves out. */
export const machineWobbaWorkItemsPage = (
  machineId: string,
  page: { wobbaId: string; section: 'done' | 'history'; cursor: string | null; limit: number },
) => askMachine(machineId, 'wobba-work-items-page', page);

/** Its threads are stopped and its open questions withdrawn. */
export async function machineWobbaTaskRemove(
  machineId: string,
  task: { wobbaId: string; todoId: string },
): Promise<void> {
  const find = async () => {
    const failure = 'wobba-work-items failed';
    const answer = await machineWobbaWorkItems(machineId, task.wobbaId, WHOLE_PLAN_ITEMS);
    const plan = requireField(throwIfRefused(answer, failure), 'items', failure);
    const { items, doneTotal = 0 } = PlanSchema.parse(plan);
    const isWhole = items.filter(({ todoStatus }) => todoStatus === 'completed').length >= doneTotal;
    return isWhole && items.every(({ todoId }) => todoId !== task.todoId) && { success: true };
  };
  unwrapOrThrow(
    await askOnce(machineId, { removal: 'wobba-task-remove' }, task, find),
    'wobba-task-remove failed',
  );
}

/** If the answer is lost, the machine's list shows whether it has a persona that `isIt` accepts. */
async function changeWobba(
  machineId: string,
  method: string,
  params: RpcParams,
  isIt: (wobba: MachineWobba) => boolean,
): Promise<MachineWobba> {
  const find = async () => {
    const wobba = (await machineWobbaList(machineId)).find(isIt);
    return wobba && { success: true, wobba };
  };
  return readWobba(method, await askOnce(machineId, method, params, find));
}

function readWobba(method: string, answer: MachineAnswer): MachineWobba {
  const { data } = WobbaSchema.safeParse(unwrapOrThrow(answer, `${method} failed`).wobba);
  if (!data) throw new Error(`${method} gave no persona`);
  return data;
}
