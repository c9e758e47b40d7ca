import { onDemand } from '@/components/ui/onDemand';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import { Modal } from '@/modal';
import { type MachineAgent, machineListAgents } from '@/sync/ops/marketsAndAgents';
import { type SessionMcpServers, sessionGetMCPServers, sessionSetMCPServers } from '@/sync/ops/mcpServers';
import { t } from '@/text';
import type { useMachineSkills } from './useMachineSkills';

const SkillListModal = onDemand(
  async () => (await import('@/components/composer/pickers/SkillListModal')).SkillListModal,
);
const AgentListModal = onDemand(
  async () => (await import('@/components/composer/pickers/AgentListModal')).AgentListModal,
);
const MCPSelectorModal = onDemand(
  async () => (await import('@/components/composer/pickers/MCPSelectorModal')).MCPSelectorModal,
);

const NO_AGENTS: MachineAgent[] = [];
const NO_SERVERS: SessionMcpServers = { allServers: [], activeServerIds: [] };

/** What the agent of a conversation can use: the dialogs that show it, and how much there is. */
export function useComposerPickers({
  sessionId,
  machineId,
  workdir,
  skills: { skills, reloadSkills, activateSkill },
}: {
  sessionId: string;
  machineId: string | undefined;
  workdir: string | undefined;
  skills: ReturnType<typeof useMachineSkills>;
}) {
  const { data: agents = NO_AGENTS, reload: reloadAgents } = useKeyedLoad(
    machineId && [machineId, workdir],
    () => (machineId ? machineListAgents(machineId, workdir) : Promise.resolve(NO_AGENTS)),
  );
  const servers = useKeyedLoad(machineId && [sessionId, machineId], async () => {
    if (!machineId) return NO_SERVERS;
    const loaded = await sessionGetMCPServers(sessionId, machineId);
    // The session may not have applied yet what its machine holds for chosen.
    if (loaded.activeServerIds.length > 0) void sessionSetMCPServers(sessionId, loaded.activeServerIds);
    return loaded;
  });
  const { allServers, activeServerIds } = servers.data ?? NO_SERVERS;

  const chooseServers = (prefixes: string[]) => {
    servers.update((held) => ({ ...held, activeServerIds: prefixes }));
    void sessionSetMCPServers(sessionId, prefixes);
  };

  return {
    activeSkillCount: skills.length,
    onSkillClick: () => {
      Modal.show({ component: SkillListModal, props: { skills, onSelect: activateSkill } });
      void reloadSkills();
    },
    agentCount: agents.length,
    onAgentClick: () => {
      Modal.show({ component: AgentListModal, props: { agents } });
      void reloadAgents();
    },
    activeMcpCount: activeServerIds.length,
    onMcpClick: () => {
      if (allServers.length === 0) Modal.alert(t('mcp.title'), t('mcp.noServers'));
      else {
        const props = { servers: allServers, activeServerIds, onSelectionChange: chooseServers };
        Modal.show({ component: MCPSelectorModal, props });
      }
    },
  };
}
