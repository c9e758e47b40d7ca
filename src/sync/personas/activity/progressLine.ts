/** The short lines under a persona at work: what it does right now, and what it has done in this turn. */
import { t } from '@/text';
import type { ChatItem } from '../../transcript/items/chatItems';
import { summarizeToolMessages, type ToolGroupSummary } from '../../transcript/items/toolGroup';
import { cleanHumanStepTitle, truncateStepText } from '../../transcript/items/toolStepText';
import type { DisplayMessage, ToolCall } from '../../transcript/reducer/reducerTypes';
import { parseThreadReport } from '../texts/threadReports';
import { isWebFetchTool, wobbaStepLabel } from './stepLabels';

const TODO_MAX = 20;

export type WobbaProgressSnapshot = {
  /** The message that began the turn. */
  turnKey: string;
  /** What the persona does, while it is known. */
  step: string | null;
  /** What it has done so far. */
  summary: string | null;
  openedByThreadReport: boolean;
};

export type WobbaSessionState = {
  thinkingStatus?: string | null;
  streamingThinking?: boolean;
  /** The text of the to-do that is in progress. */
  inProgressTodo?: string | null;
};

type Turn = { key: string; opener: ChatItem | undefined; messages: readonly DisplayMessage[] };

/** It reads backwards, so that the length of the conversation before the turn doesn't matter. */
function currentTurn(items: readonly ChatItem[]): Turn {
  // A message that is still on its way begins no turn.
  const at = items.findLastIndex((item) => item.kind === 'user-text' && !item.meta?.deliveryState);
  const opener = items[at];
  const messages = items.slice(at + 1).flatMap((item): readonly DisplayMessage[] => {
    if (item.kind === 'tool-group' || item.kind === 'tool-image-strip') return item.messages;
    return item.kind === 'user-text' ? [] : [item];
  });
  return { key: opener ? opener.id || String(at) : 'start', opener, messages };
}

/** What the persona has done, each kind counted. Null for a turn that only thought. */
export function formatWobbaToolSummary(counts: ToolGroupSummary, pageFetches = 0): string | null {
  const pages = Math.min(Math.max(0, pageFetches), counts.fileOps);
  const files = counts.fileOps - pages;
  const parts = [
    files > 0 && t('i18nWobba.fileCount', { n: files }),
    pages > 0 && t('i18nWobba.pageCount', { count: pages }),
    counts.searches > 0 && t('i18nWobba.searchCount', { n: counts.searches }),
    counts.edits > 0 && t('i18nWobba.editCount', { n: counts.edits }),
    counts.shell > 0 && t('i18nWobba.commandCount', { n: counts.shell }),
    counts.browser > 0 && t('i18nWobba.browserCount', { n: counts.browser }),
    counts.memory > 0 && t('i18nWobba.memoryCount', { n: counts.memory }),
    counts.other > 0 && t('i18nWobba.stepCount', { n: counts.other }),
  ];
  return parts.filter((part) => part !== false).join('、') || null;
}

/** Between two tools the line keeps the step that ran last. */
export function nextWobbaProgress(
  previous: WobbaProgressSnapshot | null,
  items: readonly ChatItem[],
): WobbaProgressSnapshot {
  const { key, opener, messages } = currentTurn(items);
  const tools = messages.flatMap((message) => (message.kind === 'tool-call' ? message.tool : []));
  const running = tools.findLast(({ state }) => state === 'running');
  const kept = previous?.turnKey === key ? previous.step : null;
  const pageFetches = tools.filter(({ name }) => isWebFetchTool(name.trim().toLowerCase())).length;
  return {
    turnKey: key,
    step: labelOf(running) ?? kept ?? labelOf(tools.at(-1)),
    summary: formatWobbaToolSummary(summarizeToolMessages(messages), pageFetches),
    openedByThreadReport:
      opener?.kind === 'user-text' && parseThreadReport(opener.text, opener.realID ?? opener.id) !== null,
  };
}

export function resolveWobbaStepText(
  snapshot: WobbaProgressSnapshot | null,
  state: WobbaSessionState | null,
): string {
  if (state?.thinkingStatus === 'compressing') return t('i18nWobba.organizingContext');
  if (snapshot?.step) return snapshot.step;
  if (snapshot?.openedByThreadReport) return t('i18nWobba.organizingResult');
  const todo = state?.streamingThinking ? cleanHumanStepTitle(state.inProgressTodo) : null;
  return todo
    ? t('i18nWobba.advancingTodo', { detail: truncateStepText(todo, TODO_MAX) })
    : t('i18nWobba.thinkingHow');
}

export function wobbaProgressLines(
  snapshot: WobbaProgressSnapshot | null,
  state: WobbaSessionState | null,
): { step: string; summary: string | null } {
  return { step: `${resolveWobbaStepText(snapshot, state)}…`, summary: snapshot?.summary ?? null };
}

function labelOf(tool: ToolCall | undefined): string | null {
  return tool ? wobbaStepLabel(tool) : null;
}
