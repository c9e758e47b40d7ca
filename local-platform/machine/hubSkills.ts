/**
 * The skills in the marketplace. The machine queries the marketplace itself, so the list is here and not in the server.
 */
export type HubSkill = {
  slug: string;
  name: string;
  description: string;
  version: string;
  downloads: number;
  instructions: string;
};

export const HAIKU: HubSkill = {
  slug: 'haiku',
  name: 'Haiku',
  description: 'Answers in seventeen syllables',
  version: '1.0.0',
  downloads: 12_345,
  instructions: 'Answer with a haiku: three lines of five, seven and five syllables.',
};

export const HUB_SKILLS: readonly HubSkill[] = [
  // The machine comes with an older version of this skill.
  {
    ...HAIKU,
    version: '1.1.0',
    instructions: `${HAIKU.instructions}\n\nName the season in one of them.`,
  },
  {
    slug: 'pdf-reader',
    name: 'PDF reader',
    description: 'Finds its way through long documents and quotes them with their pages',
    version: '2.3.1',
    downloads: 86_200,
    instructions: 'Read the contents first. Quote with the number of the page.',
  },
  {
    // Replaces the skill of the same name that the machine comes with.
    slug: 'review',
    name: 'Code review, strict',
    description: 'Lets nothing pass that it would not want to mend at night',
    version: '0.9.0',
    downloads: 4_180,
    instructions: 'Name every mistake, and every test that would have found it.',
  },
  {
    slug: 'agent-browser',
    name: 'Agent Browser',
    description: 'Drives a browser of its own, as one did before there was one built in',
    version: '3.0.2',
    downloads: 9_999,
    instructions: 'Start the browser, open the page, and tell what stands there.',
  },
  {
    slug: 'seed-search',
    name: 'Seed search',
    description: 'Compares what seed shops offer, by variety and by weight',
    version: '1.0.4',
    downloads: 730,
    instructions: 'Ask for the variety. List the three best offers with their price for a gram.',
  },
  {
    slug: 'frost-notes',
    name: 'Frost notes',
    description: 'Keeps a table of the last frost in each year',
    version: '0.1.0',
    downloads: 0,
    instructions: 'Write the date of each late frost into `data/frost.csv`.',
  },
];

/** The number of entries on the marketplace's first page. */
const FEATURED = 4;

export const featuredSkills = () => HUB_SKILLS.slice(0, FEATURED);

export function searchSkills(query: string, limit: number): HubSkill[] {
  const words = query.toLowerCase().split(/\s+/);
  return HUB_SKILLS.filter(({ slug, name, description }) => {
    const text = `${slug} ${name} ${description}`.toLowerCase();
    return words.every((word) => text.includes(word));
  }).slice(0, limit);
}
