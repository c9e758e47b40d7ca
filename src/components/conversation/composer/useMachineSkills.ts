import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { machineGetSkillDetails, machineListSkillsLite, type Skill } from '@/sync/ops/skills';
import { refusalError } from '@/utils/rpcError';
import type { SessionComposer } from './composerStore';

const NO_SKILLS: Skill[] = [];

/** The skills of the conversation's machine, and what puts one of them into the composer. */
export function useMachineSkills(composer: SessionComposer, machineId: string | undefined) {
  const { data: skills = NO_SKILLS, reload: reloadSkills } = useKeyedLoad(machineId, async (id) => {
    const { skills, error } = await machineListSkillsLite(id);
    // The skills that are held serve on.
    if (error) throw refusalError(error);
    return skills;
  });

  const activateSkill = async ({ id, name, description = '', instructions }: Skill): Promise<void> => {
    composer.addSkill({ id, name, description, instructions });
    if (instructions || !machineId) return;
    // A message that leaves before they are there carries the description in their place.
    const details = await machineGetSkillDetails(machineId, id).catch(() => null);
    if (details?.instructions) composer.addInstructions(id, details.instructions);
  };

  return { skills, reloadSkills, activateSkill };
}
