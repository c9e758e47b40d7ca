/** Reads the account's machines from the server. */
import { z } from 'zod';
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

export async function fetchMachines(): Promise<Machine[]> {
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

function parseJson(text: string | null | undefined): unknown {
  if (!text) return null;
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}
