/** Hints that sometimes show under a tool's card. */
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { getCurrentLanguage, type TextKey, t } from '@/text';

export const TOOL_TIP_KEYS = {
  memory: [
    'tools.memoryRemember',
    'tools.memoryScope',
    'tools.memoryAutoLoad',
    'tools.memoryRecall',
    'tools.memoryPersistent',
  ],
  dispatch: ['tools.graphDependencies', 'tools.graphModels', 'tools.graphParallel', 'tools.graphResults'],
  shell: ['tools.shellBackground', 'tools.shellPermissions'],
  search: ['tools.searchPatterns', 'tools.searchFiles'],
  edit: ['tools.editReadFirst', 'tools.editMultiple'],
  web: ['tools.webSearch', 'tools.webExtract'],
  skill: ['tools.skillReusable', 'tools.skillInstall'],
  schedule: ['tools.scheduleFormats', 'tools.scheduleExample'],
  image: ['tools.imageGenerate', 'tools.imageDescribe'],
  plan: ['tools.planFirst', 'tools.planFeedback'],
} as const satisfies Record<string, readonly TextKey[]>;

const TIP_CHANCE = 0.3;

export function randomTip(keys: readonly TextKey[], random: () => number = Math.random): string | null {
  if (random() > TIP_CHANCE) return null;
  const key = keys[Math.floor(random() * keys.length)];
  return key ? t(key) : null;
}

/**
 * Draws anew once the call's state or the language changes. Until then the draws are the same, so that a card that comes
 * back into the list keeps its tip, or keeps having none.
 */
export function drawsOf(tool: Pick<ToolCall, 'callId' | 'createdAt' | 'state'>): () => number {
  let state = 0;
  for (const letter of `${tool.callId || tool.createdAt} ${tool.state} ${getCurrentLanguage()}`)
    state = Math.imul(state ^ letter.charCodeAt(0), 0x01000193);
  return () => {
    state = Math.imul(state ^ (state >>> 15), 0x2c1b3c6d) + 0x9e3779b9;
    return ((state ^ (state >>> 13)) >>> 0) / 2 ** 32;
  };
}
