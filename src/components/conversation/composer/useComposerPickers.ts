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

/** What the agent of a conversation can use: the dialogs that show it, and how much there is. */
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
    machineId && [machineId, workdir],
    () => (machineId ? machineListAgents(machineId, workdir) : Promise.resolve(NO_AGENTS)),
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
