import type { SessionComposer } from '@/components/drafts/composerStore';
import { useMachineReader } from '@/loading/useMachineReader';
import { machineGetSkillDetails, type Skill, skillLists } from '@/sync/ops/skills';

const NO_SKILLS: Skill[] = [];

/** The skills of the conversation's machine, and the function that adds one to the composer. */
export function useMachineSkills(composer: SessionComposer, machineId: string | undefined) {
  const { data, reload } = useMachineReader(skillLists, machineId);

  const activateSkill = async ({ id, name, description = '', instructions }: Skill): Promise<void> => {
    composer.addSkill({ id, name, description, instructions });
    if (instructions || !machineId) return;
    // A message that is sent before the instructions arrive contains the description instead.
    const details = await machineGetSkillDetails(machineId, id).catch(() => null);
    if (details?.instructions) composer.addInstructions(id, details.instructions);
  };

  return { skills: data?.skills ?? NO_SKILLS, reloadSkills: () => reload({ force: false }), activateSkill };
}
