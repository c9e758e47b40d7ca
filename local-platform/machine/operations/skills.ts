import { z } from 'zod';
import { type MachineParts, type Operations, operation } from './operation';

/** Instructions that a user may add to a message. */
const SKILLS = [
  {
    id: 'haiku',
    name: 'Haiku',
    description: 'Answers in seventeen syllables',
    source: 'user',
    version: '1.0.0',
    enabled: true,
    instructions: 'Answer with a haiku: three lines of five, seven and five syllables.',
  },
  {
    id: 'review',
    name: 'Code review',
    description: 'Looks for mistakes before it looks for style',
    source: 'builtin',
    enabled: true,
    instructions: 'Name every mistake first, with its file and line. Speak of style only after that.',
  },
];

export const skillOperations = ({ definitions }: MachineParts): Operations => ({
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
      definitions.create(definition);
      return { success: true };
    },
  ),

  'delete-agent': operation(z.object({ agentId: z.string() }), ({ agentId }) => {
    definitions.delete(agentId);
    return { success: true };
  }),

  'list-skills': operation(z.object({}), () => ({ success: true, skills: SKILLS })),

  'get-skill': operation(z.object({ skillId: z.string() }), ({ skillId }) => {
    const skill = SKILLS.find(({ id }) => id === skillId);
    return skill ? { success: true, skill } : { success: false, error: 'skill not found' };
  }),
});
