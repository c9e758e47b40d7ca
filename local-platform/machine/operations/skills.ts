import { z } from 'zod';
import { type Operations, operation } from './operation';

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

/** Whom the agent may give a part of its work. */
const AGENTS = [
  {
    id: 'gardener',
    name: 'Gardener',
    description: 'Knows the beds of this project and what grows in them',
    source: 'workspace',
    allowed_tools: ['read_file', 'edit_file', 'search'],
  },
  { id: 'explorer', name: 'Explorer', description: 'Finds its way through unknown code', source: 'builtin' },
];

export const skillOperations = (): Operations => ({
  'list-agents': operation(z.object({}), () => ({ success: true, agents: AGENTS })),

  'list-skills': operation(z.object({}), () => ({ success: true, skills: SKILLS })),

  'get-skill': operation(z.object({ skillId: z.string() }), ({ skillId }) => {
    const skill = SKILLS.find(({ id }) => id === skillId);
    return skill ? { success: true, skill } : { success: false, error: 'skill not found' };
  }),
});
