/** The markets where a machine finds plugins, skills and agents; its agent definitions; agents on other hosts. */
import { z } from 'zod';
import { listOf, optionalText, readRows } from '@/utils/lenient';
import type { RpcParams } from '../socket/localHost';
import { askMachine, askMachineForList, foldFailure, refusal, throwIfRefused } from './envelope';
import { withPayload } from './payload';

export type MarketType = 'plugin' | 'skillhub' | 'agent_registry';

const MarketConfigSchema = z.object({ markets: listOf(z.looseObject({ marketType: z.string() })) });

const AgentSchema = z.looseObject({
  id: z.string(),
  name: z.string().catch(''),
  description: optionalText,
  source: optionalText,
  allowed_tools: listOf(z.string()),
});

/** Further fields stay as the machine sent them. */
export type MachineAgent = z.infer<typeof AgentSchema>;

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

/** With a working directory, also the agents that are defined there. */
export async function machineListAgents(machineId: string, workdir?: string): Promise<MachineAgent[]> {
  return readRows(await askMachineForList(machineId, 'list-agents', 'agents', { workdir }), AgentSchema);
}

/** Null when the machine has none with this id. */
export async function machineGetAgent(machineId: string, agentId: string): Promise<MachineAgent | null> {
  const answer = await askMachine(machineId, 'get-agent', { agentId });
  return AgentSchema.safeParse(throwIfRefused(answer, 'get-agent failed').agent).data ?? null;
}

export const machineCreateAgent = (machineId: string, definition: RpcParams) =>
  askMachine(machineId, 'create-agent', definition);

export const machineDeleteAgent = (machineId: string, agentId: string) =>
  askMachine(machineId, 'delete-agent', { agentId });

/** The machine reads the card on which the agent at this address presents itself. */
export const machineA2ADiscover = (machineId: string, url: string) =>
  askMachine(machineId, 'a2a-discover', { url });

export const machineA2ACall = (machineId: string, url: string, text: string) =>
  askMachine(machineId, 'a2a-call', { url, text: text.trim() });
