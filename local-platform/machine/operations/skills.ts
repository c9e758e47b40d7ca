/** The agents to which others delegate work, and the skills that they load. */
import { z } from 'zod';
import { featuredSkills, searchSkills } from '../hubSkills';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

/**
 * Shared by the operations on a single skill; set-skill-enabled extends it with its flag.
 */
const ofSkill = z.object({ skillId: z.string() });

/**
 * Agents come from definitions and skills from the machine's skills part, which also tells the
 * state of each entry that the hub functions return. Lookups read the lists afresh on each call.
 * get-agent searches the list made without a workdir, and for an unknown id it answers with a null
 * agent and still reports success.
 */
export const skillOperations = ({ definitions, skills }: MachineParts): Operations => ({
  'list-agents': operation(z.object({ workdir: z.string().optional() }), ({ workdir }) => ({
    success: true,
    agents: definitions.list(workdir),
  })),

  'get-agent': operation(z.object({ agentId: z.string() }), ({ agentId }) => ({
    success: true,
    agent: definitions.list().find(({ id }) => id === agentId) ?? null,
  })),

  'create-agent': operation(
    z.object({
      id: z.string(),
      name: z.string().min(1),
      description: z.string(),
      scope: z.enum(['workspace', 'global']),
    }),
    (definition) => {
      // The checked input is passed on whole, so the scope, workspace or global, reaches
      // definitions together with the name and description. The request has no workdir to go with
      // it.
      definitions.create(definition);
      return { success: true };
    },
  ),

  'delete-agent': operation(z.object({ agentId: z.string() }), ({ agentId }) => {
    definitions.delete(agentId);
    return { success: true };
  }),

  'list-skills': operation(NO_PARAMS, () => ({ success: true, ...skills.list() })),

  'get-skill': operation(ofSkill, ({ skillId }) => ({ success: true, skill: skills.find(skillId) })),

  'set-skill-enabled': operation(ofSkill.extend({ enabled: z.boolean() }), ({ skillId, enabled }) => {
    // The flag is set to the given value rather than toggled, so repeating a request doesn't turn
    // it back.
    skills.setEnabled(skillId, enabled);
    return { success: true };
  }),

  'delete-skill': operation(ofSkill, ({ skillId }) => {
    skills.delete(skillId);
    return { success: true };
  }),

  'skillhub-featured': operation(NO_PARAMS, () => ({
    success: true,
    skills: featuredSkills().map((entry) => skills.withState(entry)),
  })),

  'skillhub-search': operation(
    z.object({ query: z.string(), limit: z.number().int().positive() }),
    ({ query, limit }) => ({
      success: true,
      skills: searchSkills(query, limit).map((entry) => skills.withState(entry)),
    }),
  ),

  'skillhub-install': operation(
    z.object({ slug: z.string(), onConflict: z.literal('replace').optional() }),
    ({ slug, onConflict }) => {
      // The schema admits "replace" or nothing for onConflict, so the second argument is true only
      // when the client asked for replacement outright. Without it, install is told not to
      // replace.
      skills.install(slug, onConflict === 'replace');
      return { success: true };
    },
  ),

  'enterprise-skills-status': operation(NO_PARAMS, () => ({
    success: true,
    status: skills.enterpriseStatus(),
  })),

  'enterprise-skills-sync': operation(NO_PARAMS, () => {
    // Runs before the status is read, so the reply describes the state after the sync call.
    skills.syncEnterprise();
    return { success: true, status: skills.enterpriseStatus() };
  }),
});
