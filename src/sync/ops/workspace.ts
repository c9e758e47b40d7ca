/** The folders of a machine, for directory pickers and previews. Paths are relative to the workspace root, if one is given. */
import { z } from 'zod';
import { listOf, optionalNumber, optionalText, readRows, textOrNull } from '@/utils/lenient';
import type { RpcParams } from '../socket/localHost';
import { askMachine, foldFailure, type MachineAnswer, refusal, withPayload } from './envelope';

type InWorkspace = { workspaceRoot?: string };

const EntrySchema = z.looseObject({ name: z.string(), path: optionalText, type: optionalText });

type WorkspaceEntry = z.infer<typeof EntrySchema>;

export type WorkspaceListing = { path: string; entries: WorkspaceEntry[]; hasMore: boolean; total: number };

const ListingSchema = z.object({
  path: optionalText,
  entries: listOf(EntrySchema),
  hasMore: z.boolean().catch(false),
  total: optionalNumber,
});

const DiffSchema = z.object({
  isGitRepo: z.boolean().catch(false),
  status: textOrNull,
  diff: textOrNull,
  truncated: z.boolean().catch(false),
});

const NewFolderSchema = z.object({ absolutePath: optionalText });

export type WorkspaceGitFileDiff = z.infer<typeof DiffSchema>;

/** Null for a folder that can't be listed. */
export async function machineWorkspaceList(
  machineId: string,
  path = '.',
  { includeHidden, limit, workspaceRoot }: InWorkspace & { includeHidden?: boolean; limit?: number } = {},
): Promise<WorkspaceListing | null> {
  const params = { path, include_hidden: includeHidden, limit, workspace_root: workspaceRoot };
  const answer = await askForData(machineId, 'workspace-list', params);
  if (!answer) return null;
  const { path: listedPath, entries, hasMore, total } = ListingSchema.parse(answer);
  return { path: listedPath ?? path, entries, hasMore, total: total ?? entries.length };
}

export const machineWorkspaceRead = (
  machineId: string,
  path: string,
  { workspaceRoot, ...part }: InWorkspace & { offset?: number; length?: number; encoding?: string } = {},
) => askForData(machineId, 'workspace-read', { path, ...part, workspace_root: workspaceRoot });

export async function machineWorkspaceStat(
  machineId: string,
  paths: readonly string[],
  { workspaceRoot }: InWorkspace = {},
): Promise<Record<string, unknown>[]> {
  const answer = await askForData(machineId, 'workspace-stat', { paths, workspace_root: workspaceRoot });
  return readRows(answer?.items, z.record(z.string(), z.unknown()));
}

/** `absolutePath` is where the new folder lies. */
export const machineWorkspaceMkdir = (machineId: string, path: string, { workspaceRoot }: InWorkspace = {}) =>
  withPayload(
    foldFailure(
      () => askMachine(machineId, 'workspace-mkdir', { path, workspace_root: workspaceRoot }),
      refusal,
    ),
    NewFolderSchema,
  );

export async function machineWorkspaceGitFileDiff(
  machineId: string,
  path: string,
  { workspaceRoot }: InWorkspace = {},
): Promise<WorkspaceGitFileDiff | null> {
  const params = { path, workspace_root: workspaceRoot };
  const answer = await askForData(machineId, 'workspace-git-file-diff', params);
  return answer && DiffSchema.parse(answer);
}

/** Null when the machine refuses or can't be reached. */
function askForData(machineId: string, method: string, params: RpcParams): Promise<MachineAnswer | null> {
  return foldFailure(
    async () => {
      const answer = await askMachine(machineId, method, params);
      return answer.success ? answer : null;
    },
    () => null,
  );
}
