/** Rules around skills from the marketplace. */
import { formatNumber } from '@/text/formatNumber';
import type { MachineAnswer } from '../ops/envelope';
import type { Skill } from '../ops/skills';

const TEN_THOUSAND = 10_000;
const THOUSAND = 1_000;

/** "w" counts in ten thousands. */
export function formatDownloads(count: number): string {
  if (count >= TEN_THOUSAND) return `${oneDecimal(count / TEN_THOUSAND)}w`;
  if (count >= THOUSAND) return `${oneDecimal(count / THOUSAND)}k`;
  return `${count}`;
}

/** `toFixed` alone would round 1.25 by its binary form. */
function oneDecimal(value: number): string {
  return formatNumber(Math.round(value * 10) / 10, 1);
}

const CONFLICT_WORDS = ['modified locally', 'different skill'];

/**
 * The machine has a skill of that name and won't replace it without being told to. Only the text of its answer says
 * so.
 */
export function isSkillConflict({ success, error = '' }: MachineAnswer): boolean {
  return success === false && CONFLICT_WORDS.some((words) => error.includes(words));
}

/** They drive a browser of their own, and get in the way of the one that is built in. */
const LEGACY_BROWSER_SKILL_IDS: ReadonlySet<string> = new Set([
  'agent_browser',
  'agent-browser',
  'browser-automation',
  'bilibili-creator-workflow',
  'douyin-browsing',
  'douyin-metrics',
  'social-scout',
]);

export function legacyBrowserSkills(installed: readonly Skill[]): Skill[] {
  return installed.filter(
    ({ id, name, enabled }) =>
      enabled && (LEGACY_BROWSER_SKILL_IDS.has(id) || LEGACY_BROWSER_SKILL_IDS.has(name.toLowerCase())),
  );
}
