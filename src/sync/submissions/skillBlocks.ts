/** How a message passes its activated skills to the agent: a block of markup for each, and then what the user wrote. */
import type { ActivatedSkill } from './outboxMessage';

export const SKILL_TAG = '<activated_skill ';

/** These tags are meant for the agent, which reads text, not markup, so nothing is escaped. */
export function skillBlock({ id, name, description, instructions }: ActivatedSkill): string {
  return `<activated_skill id="${id}" name="${name}">
  <description>
    ${description}
  </description>

  <instructions>
${instructions || description}
  </instructions>
</activated_skill>`;
}

/** The whole form, since users may write about such tags themselves. */
const LEADING_BLOCK =
  /^<activated_skill id="([^"\n]*)" name="([^\n]*)">\n {2}<description>\n {4}([\s\S]*?)\n {2}<\/description>\n\n {2}<instructions>\n([\s\S]*?)\n {2}<\/instructions>\n<\/activated_skill>(?:\n\n|$)/;

/** Reads the blocks at the beginning of a text back. */
export function readSkillBlocks(text: string): { skills: ActivatedSkill[]; words: string } {
  const skills: ActivatedSkill[] = [];
  let words = text;
  for (;;) {
    const [block, id, name, description, instructions] = LEADING_BLOCK.exec(words) ?? [];
    if (!block || id === undefined || name === undefined || description === undefined)
      return { skills, words };
    skills.push({ id, name, description, instructions });
    words = words.slice(block.length);
  }
}

/** Reads the blocks at the beginning of a text back, as the names of their skills. */
export function splitSkillBlocks(text: string): { names: string[]; words: string } {
  const { skills, words } = readSkillBlocks(text);
  return { names: skills.map(({ name }) => name), words };
}

/** What the user sees of a message with skills. */
export function withSkillNames(names: readonly string[], words: string): string {
  return [...names.map((name) => `@${name}`), words].join(' ').trim();
}

const OPENED_BLOCK =
  /(?:<activated_skill |^)[^<>]*?name="(.*?)">\s*<description>[\s\S]*?(?:<\/instructions>\s*<\/activated_skill>|$)/g;
/** The end of a block, with whatever a cut has left of its two closing tags. */
const END_OF_BLOCK = /^(?:(?:[\s\S]*?<\/instructions>|[a-z]*>)?\s*<\/activated_skill>|[a-z/_]*skill>)\s*/;

/** What the user sees of an excerpt, which may begin or end within a block, and whose lines may have been joined. */
export function excerptWithSkillNames(excerpt: string): string {
  return excerpt.replace(OPENED_BLOCK, '@$1').replace(END_OF_BLOCK, '').trim();
}
