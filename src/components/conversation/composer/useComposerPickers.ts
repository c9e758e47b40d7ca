import { onDemand } from '@/components/ui/onDemand';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { Modal } from '@/modal';
import { type AgentDefinition, machineListAgents } from '@/sync/ops/marketsAndAgents';
import type { useMachineSkills } from './useMachineSkills';

const SkillListModal = onDemand(
  async () => (await import('@/components/composer/pickers/SkillListModal')).SkillListModal,
);
const AgentListModal = onDemand(
  async () => (await import('@/components/composer/pickers/AgentListModal')).AgentListModal,
);

const NO_AGENTS: AgentDefinition[] = [];

/** The skills and agents that a conversation's agent can use: their numbers, and the dialogs that list them. */
export function useComposerPickers({
  machineId,
  workdir,
  skills: { skills, reloadSkills, activateSkill },
}: {
  machineId: string | undefined;
  workdir: string | undefined;
  skills: ReturnType<typeof useMachineSkills>;
}) {
  const { data: agents = NO_AGENTS, reload: reloadAgents } = useKeyedLoad(
    machineId ? [machineId, workdir] : null,
    ([id, folder]) => machineListAgents(id, folder),
  );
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
  };
}
