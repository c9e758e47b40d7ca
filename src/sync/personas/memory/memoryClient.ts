/**
 * Requests to the memory plugin of a persona's machine. `projectDir` is the folder in which the persona works; without
 * one it has only the memory that personas share.
 */
import { askMachine, requireField, throwIfRefused } from '@/sync/ops/envelope';
import type { RpcParams } from '@/sync/socket/localHost';
import { asJsonObject } from '@/utils/json';
import {
  type MemoryActivityItem,
  type MemoryProposal,
  type MemorySearchAnswer,
  type MemoryTopic,
  type MemoryTopicSections,
  memoryScopes,
  pendingProposals,
  readActivity,
  readProposals,
  readSearchAnswer,
  readTopics,
  scopeParams,
  singleScopeParams,
  TOPIC_GROUP_PAGE,
  topicSections,
} from './memoryRecords';

type ProjectDir = string | null | undefined;

const MEMORY_PLUGIN_ID = 'norvo.memory';
const ACTIVITY_DAYS = 14;
const ACTIVITY_MAX = 80;
const SEARCH_HITS_MAX = 50;

/** Machines whose plugin can search. Only a positive answer is cached: the others may get a newer plugin. */
const searchCapableMachines = new Set<string>();

export async function memoryRpc(machineId: string, method: string, params: RpcParams): Promise<unknown> {
  const answer = await askMachine(machineId, 'plugin-rpc', { pluginId: MEMORY_PLUGIN_ID, method, params });
  const failure = `${MEMORY_PLUGIN_ID} ${method} failed`;
  return requireField(throwIfRefused(answer, failure), 'data', failure).data;
}

/** The first pages of each group. */
export async function fetchMemoryTopicSections(
  machineId: string,
  projectDir: ProjectDir,
  limit = TOPIC_GROUP_PAGE,
): Promise<MemoryTopicSections> {
  return topicSections(await memoryRpc(machineId, 'topics', { ...scopeParams(projectDir), limit }));
}

export async function fetchMemoryTopicGroupPage(
  machineId: string,
  projectDir: ProjectDir,
  group: string,
  offset: number,
  limit = TOPIC_GROUP_PAGE,
): Promise<MemoryTopic[]> {
  const params = { ...scopeParams(projectDir), group, offset, limit };
  return readTopics(await memoryRpc(machineId, 'topics', params));
}

/** The page as markdown. Null for a page that the memory no longer has. */
export async function fetchMemoryPage(
  machineId: string,
  { path, scope }: Pick<MemoryTopic, 'path' | 'scope'>,
  projectDir: ProjectDir,
): Promise<string | null> {
  const params = { file_path: path, ...singleScopeParams(scope, projectDir) };
  const page = await memoryRpc(machineId, 'read', params);
  return typeof page === 'string' ? page : null;
}

export async function searchMemory(
  machineId: string,
  projectDir: ProjectDir,
  query: string,
  limit = SEARCH_HITS_MAX,
): Promise<MemorySearchAnswer> {
  return readSearchAnswer(await memoryRpc(machineId, 'search', { ...scopeParams(projectDir), query, limit }));
}

export async function fetchMemoryActivity(
  machineId: string,
  projectDir: ProjectDir,
): Promise<MemoryActivityItem[]> {
  const params = { ...scopeParams(projectDir), days: ACTIVITY_DAYS, limit: ACTIVITY_MAX };
  return readActivity(await memoryRpc(machineId, 'activity', params));
}

export async function fetchPendingProposals(
  machineId: string,
  projectDir: ProjectDir,
): Promise<MemoryProposal[]> {
  const lists = await Promise.all(
    memoryScopes(projectDir).map(async (scope) => {
      const params = { ...singleScopeParams(scope, projectDir), status: 'pending' };
      return readProposals(await memoryRpc(machineId, 'dream_proposals', params), scope);
    }),
  );
  return pendingProposals(lists.flat());
}

export async function decideProposal(
  machineId: string,
  { id, scope }: Pick<MemoryProposal, 'id' | 'scope'>,
  decision: 'accept' | 'reject',
  projectDir: ProjectDir,
): Promise<void> {
  await memoryRpc(machineId, 'dream_proposal_decide', {
    ...singleScopeParams(scope, projectDir),
    id,
    decision,
  });
}

/** Clears the unseen mark of the persona's own memory and of the shared one. Never fails. */
export async function markDreamsSeen(machineId: string, projectDir: ProjectDir): Promise<void> {
  await Promise.allSettled(
    memoryScopes(projectDir).map((scope) =>
      memoryRpc(machineId, 'dream_mark_seen', singleScopeParams(scope, projectDir)),
    ),
  );
}

/** False when the machine doesn't answer. */
export async function fetchSearchCapable(machineId: string): Promise<boolean> {
  if (searchCapableMachines.has(machineId)) return true;
  const isCapable = await hasMemoryFeature(machineId, 'search').catch(() => false);
  if (isCapable) searchCapableMachines.add(machineId);
  return isCapable;
}

export async function hasMemoryFeature(machineId: string, feature: 'search' | 'profile'): Promise<boolean> {
  const { [feature]: level } = asJsonObject(await memoryRpc(machineId, 'capabilities', {}));
  return typeof level === 'number' && level >= 1;
}
