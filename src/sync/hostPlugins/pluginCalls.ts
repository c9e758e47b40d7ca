/** Requests the plugins of a machine. Whoever shows them reads them through `queryCache`. */
import { z } from 'zod';
import { registerPluginExternalLinkSchemes } from '@/utils/externalLinks';
import { listOf, optionalText, readRows } from '@/utils/lenient';
import { askMachine, askMachineForList, requireField, throwIfRefused } from '../ops/envelope';
import { LIST_RPC_OMIT } from '../ops/listRpcProjection';
import {
  type HostPluginListResult,
  HostPluginSchema,
  type MachineRecommendation,
  MachineRecommendationSchema,
} from './hostPlugin';

/**
 * The loose object keeps fields that the schema doesn't name, so whatever else the machine sends
 * beside the plugins stays in the result.
 */
const ListSchema = z.looseObject({ plugins: listOf(HostPluginSchema), error: optionalText });

export async function askForHostPlugins(machineId: string, workdir?: string): Promise<HostPluginListResult> {
  const options = { omit: LIST_RPC_OMIT['list-host-plugins'] };
  const answer = await askMachine(machineId, 'list-host-plugins', { workdir }, options);
  const failure = 'list-host-plugins failed';
  // The innermost call runs first: a refusal is reported as such, before an answer without
  // `plugins` can fail for the missing field.
  const list = ListSchema.parse(requireField(throwIfRefused(answer, failure), 'plugins', failure));
  // An answer that fails above throws before this, so link schemes are registered for a machine
  // only from a list that could be read.
  registerPluginExternalLinkSchemes(machineId, list.plugins);
  return list;
}

export async function askForRecommendations(machineId: string): Promise<MachineRecommendation[]> {
  const method = 'list-host-plugin-recommendations';
  return readRows(await askMachineForList(machineId, method, 'recommendations'), MachineRecommendationSchema);
}
