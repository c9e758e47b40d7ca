/** The markets where a machine finds plugins, skills and agents; its agent definitions; agents on other hosts. */
import { z } from 'zod';
import { listOf, optionalText, readRows } from '@/utils/lenient';
import {
  askMachine,
  askMachineForList,
  foldFailure,
  refusal,
  requireField,
  throwIfRefused,
  withPayload,
} from './envelope';

export type MarketType = 'plugin' | 'skillhub' | 'agent_registry';

const MarketConfigEntrySchema = z.looseObject({
  marketType: z.string(),
  url: optionalText,
  /** A reference into the machine's vault. */
  authHeader: optionalText,
  /** Whether the user has set it; else it is the one that the machine came with. */
  persisted: z.boolean().catch(false),
});

export type MarketConfigEntry = z.infer<typeof MarketConfigEntrySchema>;

const MarketConfigSchema = z.object({ markets: listOf(MarketConfigEntrySchema) });

const AgentDefinitionSchema = z.looseObject({
  id: z.string(),
  name: z.string().catch(''),
  description: optionalText,
  /** "builtin", "global", "workspace" or another place. */
  source: optionalText,
  /** The machine's default when empty. */
  model: optionalText,
  version: optionalText,
  /** Tasks are dispatched to the agent by this name. */
  agent_type: optionalText,
  allowed_tools: listOf(z.string()),
  excluded_tools: listOf(z.string()),
  tools: listOf(z.string()),
  skills: listOf(z.string()),
  instructions: optionalText,
});

/** An agent that others may hand tasks to. Further fields stay as the machine sent them. */
export type AgentDefinition = z.infer<typeof AgentDefinitionSchema>;

export type AgentDefinitionInput = {
  id: string;
  name: string;
  description: string;
  scope: 'workspace' | 'global';
};

export const machineGetMarketConfig = (machineId: string) =>
  withPayload(askMachine(machineId, 'get-market-config'), MarketConfigSchema);

export const machineSetMarketConfig = (
  machineId: string,
  marketType: MarketType,
  url: string,
  authHeader?: string,
) => foldFailure(() => askMachine(machineId, 'set-market-config', { marketType, url, authHeader }), refusal);

/** Back to the market that the machine came with. */
export const machineResetMarketConfig = (machineId: string, marketType: MarketType) =>
  foldFailure(() => askMachine(machineId, 'reset-market-config', { marketType }), refusal);

export const machineMarketSearch = (machineId: string, marketType: MarketType, query: string) =>
  foldFailure(() => askMachine(machineId, 'market-search', { marketType, query }), refusal);

export const machineMarketInstall = (
  machineId: string,
  marketType: MarketType,
  url: string,
  targetDir?: string,
) => foldFailure(() => askMachine(machineId, 'market-install', { marketType, url, targetDir }), refusal);

/** With a working directory, the list includes the agents that are defined there. */
export async function machineListAgents(machineId: string, workdir?: string): Promise<AgentDefinition[]> {
  return readRows(
    await askMachineForList(machineId, 'list-agents', 'agents', { workdir }),
    AgentDefinitionSchema,
  );
}

/** Null when the machine has none with this id. */
export async function machineGetAgent(machineId: string, agentId: string): Promise<AgentDefinition | null> {
  const failure = 'get-agent failed';
  const answer = throwIfRefused(await askMachine(machineId, 'get-agent', { agentId }), failure);
  return AgentDefinitionSchema.safeParse(requireField(answer, 'agent', failure).agent).data ?? null;
}

export const machineCreateAgent = (machineId: string, definition: AgentDefinitionInput) =>
  askMachine(machineId, 'create-agent', definition);

export const machineDeleteAgent = (machineId: string, agentId: string) =>
  askMachine(machineId, 'delete-agent', { agentId });

/** The machine reads the card on which the agent at this address presents itself. */
export const machineA2ADiscover = (machineId: string, url: string) =>
  askMachine(machineId, 'a2a-discover', { url });

export const machineA2ACall = (machineId: string, url: string, text: string) =>
  askMachine(machineId, 'a2a-call', { url, text: text.trim() });
