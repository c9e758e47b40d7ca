/** The texts of a group of tool calls: its summary, and its last steps in plain words. */
import type { ToolGroupSummary, ToolStepEntry } from '@/sync/transcript/items/toolGroup';
import type { ToolStep, ToolStepKind } from '@/sync/transcript/items/toolStep';
import { TOOL_STEP_MAX, truncateStepText } from '@/sync/transcript/items/toolStepText';
import { t } from '@/text';

const TOOL_STEP_TRAIL_VISIBLE = 4;

/** In the order in which the summary names them. */
const BUCKETS = [
  ['thinking', 'chatList.thinkingSegments'],
  ['fileOps', 'chatList.filesCount'],
  ['searches', 'chatList.searchesCount'],
  ['edits', 'chatList.editsCount'],
  ['shell', 'chatList.commandsCount'],
  ['browser', 'chatList.browserOpsCount'],
  ['memory', 'chatList.memoryCount'],
  ['other', 'chatList.toolsCount'],
] as const;

/** The label is used alone, the verb before a detail. */
const STEP_WORDS = {
  read: { label: 'chatList.stepRead', verb: 'chatList.stepVerbRead' },
  write: { label: 'chatList.stepWrite', verb: 'chatList.stepVerbWrite' },
  edit: { label: 'chatList.stepEdit', verb: 'chatList.stepVerbEdit' },
  search: { label: 'chatList.stepSearch', verb: 'chatList.stepVerbSearch' },
  find: { label: 'chatList.stepFind' },
  open: { label: 'chatList.stepOpen', verb: 'chatList.stepVerbOpen' },
  view: { label: 'chatList.stepView', verb: 'chatList.stepVerbView' },
  operate: { label: 'chatList.stepOperate', verb: 'chatList.stepVerbOperate' },
  run: { label: 'chatList.stepRun', verb: 'chatList.stepVerbRun' },
  memory: { label: 'chatList.stepMemory', verb: 'chatList.stepVerbMemory' },
  image: { label: 'chatList.stepImage' },
  computer: { label: 'chatList.stepComputer' },
  skill: { label: 'chatList.stepSkill' },
  plan: { label: 'chatList.stepPlan', verb: 'chatList.stepVerbPlan' },
  delegate: { label: 'chatList.stepDelegate', verb: 'chatList.stepVerbDelegate' },
  other: { label: 'chatList.stepOther' },
} as const satisfies Record<Exclude<ToolStepKind, 'intent'>, { label: string; verb?: string }>;

export type ToolStepTrailModel = {
  running: boolean;
  total: number;
  shown: { id: string; label: string; state: ToolStepEntry['state']; current: boolean }[];
};

function toolSummaryEntries(summary: ToolGroupSummary) {
  return BUCKETS.map(([bucket, key]) => ({ bucket, key, count: summary[bucket] })).filter(
    ({ count }) => count > 0,
  );
}

export function formatToolGroupSummary(summary: ToolGroupSummary): string {
  const parts = toolSummaryEntries(summary).map(({ key, count }) => t(key, { count }));
  return parts.length > 0
    ? t('chatList.processedSummary', { parts: parts.join(' / ') })
    : t('chatList.executedSteps', { count: summary.total });
}

export function toolStepLabel(step: ToolStep | null): string {
  return truncateStepText(step ? stepWords(step) : t('chatList.stepOther'), TOOL_STEP_MAX);
}

/** The current step is the last one that runs, or else the last of all. */
export function toolStepTrailModel(
  steps: readonly ToolStepEntry[],
  visible = TOOL_STEP_TRAIL_VISIBLE,
): ToolStepTrailModel {
  const running = steps.findLast(({ state }) => state === 'running');
  const current = running ?? steps.at(-1);
  return {
    running: running !== undefined,
    total: steps.length,
    shown: steps.slice(Math.max(0, steps.length - visible)).map((entry) => ({
      id: entry.id,
      label: toolStepLabel(entry.step),
      state: entry.state,
      current: entry === current,
    })),
  };
}

function stepWords({ kind, detail }: ToolStep): string {
  if (kind === 'intent') return detail || t('chatList.stepOther');
  const words = STEP_WORDS[kind];
  return detail && 'verb' in words ? `${t(words.verb)} ${detail}` : t(words.label);
}
