/** The agents that are defined on a machine, and their changes. */

import type { KeyedLoad } from '@/loading/useKeyedLoad';
import { unwrapOrThrow } from '@/sync/ops/envelope';
import {
  type AgentDefinition,
  type AgentDefinitionInput,
  machineCreateAgent,
  machineDeleteAgent,
  machineListAgents,
} from '@/sync/ops/marketsAndAgents';
import { usePolledLoad } from './usePolledLoad';

const LOAD_TIMEOUT_MS = 15_000;
const POLL_MS = 30_000;

export type Agents = {
  list: KeyedLoad<AgentDefinition[]>;
  /** Resolves once the list holds the new agent. */
  createAgent: (definition: AgentDefinitionInput) => Promise<void>;
  deleteAgent: (agentId: string) => Promise<void>;
};

export function useAgents({
  machineId,
  pollingInterval = POLL_MS,
}: {
  machineId: string | null | undefined;
  /** 0 for never. */
  pollingInterval?: number;
}): Agents {
  const list = usePolledLoad(machineId, (id) => machineListAgents(id), {
    intervalMs: pollingInterval,
    deadlineMs: LOAD_TIMEOUT_MS,
  });

  return {
    list,
    createAgent: async (definition) => {
      if (!machineId) throw new Error('No machine connected');
      unwrapOrThrow(await machineCreateAgent(machineId, definition), 'Failed to create agent');
      await list.reload();
    },
    deleteAgent: async (agentId) => {
      if (!machineId) return;
      unwrapOrThrow(await machineDeleteAgent(machineId, agentId), 'Failed to delete agent');
      list.update((agents) => agents.filter(({ id }) => id !== agentId));
      void list.reload();
    },
  };
}
