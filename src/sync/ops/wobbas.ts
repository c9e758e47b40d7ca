/** The agent personas that live on a machine, and the task threads they work in. */
import { z } from 'zod';
import { withoutAnswer } from '@/utils/hiddenValues';
import { lenient, listOf, optionalFlag, optionalNumber, optionalText, readRows } from '@/utils/lenient';
import type { RpcParams } from '../socket/localHost';
import { storage } from '../store/storage';
import { deletedHere } from './deletedHere';
import { askMachine, askMachineForList, type MachineAnswer, unwrapOrThrow, withPayload } from './envelope';
import { createdFromNow, withLookUp } from './withLookUp';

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

/** No two personas have the same name, so that it tells whether one was created. */
export async function machineWobbaCreate(machineId: string, persona: NewWobba): Promise<MachineWobba> {
  const create = () => askMachine(machineId, 'wobba-create', persona);
  const find = async () => {
    const wobba = (await machineWobbaList(machineId)).find(({ name }) => name === persona.name);
    return wobba && { success: true, wobba };
  };
  return readWobba('wobba-create', await withLookUp(create, find));
}

export const machineWobbaUpdate = async (machineId: string, change: RpcParams & { wobbaId: string }) =>
  readWobba('wobba-update', await askMachine(machineId, 'wobba-update', change));

/** The refusal to delete the default persona holds "wobba_delete_default". */
export async function machineWobbaDelete(machineId: string, wobbaId: string): Promise<void> {
  deletedHere.add(wobbaId);
  try {
    unwrapOrThrow(await askMachine(machineId, 'wobba-delete', { wobbaId }), 'wobba-delete failed');
  } catch (error) {
    deletedHere.delete(wobbaId);
    throw error;
  }
}

export async function machineWobbaThreads(machineId: string, wobbaId: string) {
  const answer = await askMachine(machineId, 'wobba-threads', { wobbaId });
  return ThreadsSchema.parse(unwrapOrThrow(answer, 'wobba-threads failed'));
}

export function machineWobbaTaskCreate(
  machineId: string,
  task: { wobbaId: string; projectDir: string; firstMessage?: string },
) {
  const { wobbaId } = task;
  const isNew = createdFromNow(machineId, storage.getState().sessions);
  const create = () => askMachine(machineId, 'wobba-task-create', task);
  const find = async () => {
    const { threads } = await machineWobbaThreads(machineId, wobbaId);
    const created = threads.find(({ threadId, createdAt }) => isNew(threadId, createdAt));
    return created && { success: true, threadId: created.threadId, wobbaId };
  };
  return withPayload(withLookUp(create, find), NewThreadSchema);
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
  unwrapOrThrow(await askMachine(machineId, 'wobba-task-remove', task), 'wobba-task-remove failed');
}

function readWobba(method: string, answer: MachineAnswer): MachineWobba {
  const { data } = WobbaSchema.safeParse(unwrapOrThrow(answer, `${method} failed`).wobba);
  if (!data) throw new Error(`${method} gave no persona`);
  return data;
}
