/** Which group a skill is listed in, what the user may do with it, and what its badges say. */
import { buildVariant } from '@/config/buildVariant';
import { GENERATED_EDITIONS } from '@/config/editions';
import type { TextKey } from '@/text';
import type { Skill } from '../ops/skills';

/** Only some editions have organisations that hand out skills. */
export function enterpriseSkillsEnabledFor(editionId: string): boolean {
  // A Map holds just the object's own entries. Indexing the object directly would find inherited
  // members for an id such as "toString".
  const edition = new Map(Object.entries(GENERATED_EDITIONS)).get(editionId);
  return edition?.features.enterpriseSkills === true;
}

export function enterpriseSkillsEnabled(): boolean {
  return enterpriseSkillsEnabledFor(buildVariant.id);
}

type SkillFlags = Partial<Skill>;

export type SkillGroup = 'enterprise' | 'plugin' | 'installed' | 'builtin';

/**
 * An unknown or absent source counts as installed, and so does "enterprise" where the edition has
 * no such skills. A skill is thus never left without a group.
 */
export function skillGroupOf(
  { source }: Pick<SkillFlags, 'source'>,
  withEnterprise = enterpriseSkillsEnabled(),
): SkillGroup {
  if (source === 'plugin' || source === 'builtin') return source;
  return source === 'enterprise' && withEnterprise ? source : 'installed';
}

/** Each group keeps the order of the list. */
export function groupSkills<S extends SkillFlags>(
  skills: readonly S[],
  withEnterprise = enterpriseSkillsEnabled(),
): Record<SkillGroup, S[]> {
  // The arrays are made anew on each call because the loop pushes into them. The order of the keys
  // is the order in which Object.entries lists the groups.
  const groups: Record<SkillGroup, S[]> = { enterprise: [], plugin: [], installed: [], builtin: [] };
  for (const skill of skills) groups[skillGroupOf(skill, withEnterprise)].push(skill);
  return groups;
}

export function skillActions(skill: SkillFlags, withEnterprise = enterpriseSkillsEnabled()) {
  // The lock is checked first, as it overrules the source and the essential flag: a locked plugin
  // skill can be neither deleted nor switched.
  if (isLocked(skill, withEnterprise)) return { locked: true, canDelete: false, canToggle: false };
  // Deleting depends on the source and switching on the essential flag, independently. An
  // essential skill of the user's can be deleted but not switched off; a builtin one that is not
  // essential is the reverse.
  return {
    locked: false,
    canDelete: skill.source !== 'builtin' && skill.source !== 'plugin',
    canToggle: !skill.essential,
  };
}

/** The texts of its badges, the most important one first. */
export function skillStatusBadgeKeys(
  skill: SkillFlags,
  withEnterprise = enterpriseSkillsEnabled(),
): TextKey[] {
  // The order of these rows is the order of the badges. Several may show at once: a skill that
  // overrides a builtin one and is modified locally gets both, in that order.
  const badges: [key: TextKey, isShown: boolean | undefined][] = [
    ['skills.enterpriseLocked', isLocked(skill, withEnterprise)],
    ['skills.essentialSkill', skill.essential],
    ['skills.overridesBuiltin', skill.overridesBuiltin],
    ['skills.modifiedLocally', skill.modifiedLocally],
    ['skills.shadowedByPlugin', skill.shadowedByPlugin],
    ['skills.shadowedByEnterprise', withEnterprise && skill.shadowedByEnterprise],
  ];
  return badges.flatMap(([key, isShown]) => (isShown ? key : []));
}

function isLocked({ source, locked }: SkillFlags, withEnterprise: boolean): boolean {
  // Without enterprise skills the locked flag has no effect, even when the machine sends it.
  return withEnterprise && (source === 'enterprise' || locked === true);
}
