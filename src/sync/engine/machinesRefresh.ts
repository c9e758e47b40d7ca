/** Reads the machines: this computer's own from its daemon, the account's from the server. */
import { z } from 'zod';
import { insideDesktopHost, invokeDesktopHost } from '@/platform/desktopHost';
import { authedJson } from '@/sync/server/authedFetch';
import { requireServerUrl } from '@/sync/server/serverConfig';
import { MachineMetadataSchema } from '@/sync/session/machineMetadata';
import type { Machine } from '@/sync/store/types';

const MachineRowSchema = z.object({
  id: z.string(),
  seq: z.number(),
  createdAt: z.number(),
  updatedAt: z.number(),
  active: z.boolean(),
  activeAt: z.number(),
  metadata: z.string().nullish(),
  metadataVersion: z.number(),
  hostState: z.string().nullish(),
  hostStateVersion: z.number().nullish(),
});

const LocalHostInfoSchema = MachineMetadataSchema.extend({ machineId: z.string() });

export async function fetchAccountMachines(): Promise<Machine[]> {
  const { response, data } = await authedJson(`${requireServerUrl()}/v1/machines`, {
    headers: { 'Content-Type': 'application/json' },
  });
  if (!response.ok) throw new Error(`Failed to load machines (${response.status})`);
  return z
    .array(MachineRowSchema)
    .parse(data)
    .map((row) => ({
      ...row,
      metadata: MachineMetadataSchema.safeParse(parseJson(row.metadata)).data ?? null,
      hostState: parseJson(row.hostState),
      hostStateVersion: row.hostStateVersion ?? 0,
    }));
}

/** The machine on which the app runs; null where no daemon stands beside it. */
export async function fetchLocalMachine(now = Date.now()): Promise<Machine | null> {
  if (!insideDesktopHost()) return null;
  const { machineId, ...metadata } = LocalHostInfoSchema.parse(
    await invokeDesktopHost('norvo_host_ipc_info'),
  );
  return {
    id: machineId,
    seq: 0,
    createdAt: now,
    updatedAt: now,
    active: true,
    activeAt: now,
    metadata: { ...metadata, displayName: metadata.host },
    metadataVersion: 0,
    hostState: null,
    hostStateVersion: 0,
  };
}

function parseJson(text: string | null | undefined): unknown {
  if (!text) return null;
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}
