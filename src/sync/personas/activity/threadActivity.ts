/** What a persona's threads have been doing: entries for its timeline, those that are live now, and their steps. */
import { t } from '@/text';
import { inLedgerOrder } from '@/utils/ledgerOrder';
import { rememberEach } from '@/utils/remember';
import { displayTaskTitle } from '../../tasks/taskTitles';
import type { DisplayMessage, ToolCall, ToolState } from '../../transcript/reducer/reducerTypes';
import type { MemoryActivityItem } from '../memory/memoryRecords';
import { parseThreadReport } from '../texts/threadReports';
import type { WobbaThread } from '../wobbaRecords';
import { cutText, plainLine, resultText } from './plainTexts';
import { wobbaStepLabel } from './stepLabels';

const RESULT_LINE_MAX = 120;
const RESULT_MAX = 2000;

type ChildThreadReport = { status: 'done' | 'failed'; result: string; atMs: number };
export type ThreadReports = ReadonlyMap<string, ChildThreadReport>;

/** In a handoff, the thread waits until the user takes a step over from it. */
export type LiveThreadEntry = { item: MemoryActivityItem; handoff: boolean };

export type ActivityStep = {
  id: string;
  label: string;
  state: ToolState;
  /** The result in one line. */
  result: string;
  detail: string;
};

/** The latest report of each thread, as it came back to the main conversation. */
export function reportsFromMessages(messages: readonly DisplayMessage[]): ThreadReports {
  const reports = new Map<string, ChildThreadReport>();
  for (const message of [...messages].sort(inLedgerOrder)) {
    if (message.kind !== 'user-text' && message.kind !== 'agent-text') continue;
    const report = parseThreadReport(message.text, message.realID ?? message.id);
    if (!report?.childSessionId) continue;
    const { status, result } = report;
    reports.set(report.childSessionId, { status, result, atMs: message.createdAt });
  }
  return reports;
}

export function threadActivity(
  threads: readonly WobbaThread[],
  reports: ThreadReports = new Map(),
): MemoryActivityItem[] {
  return threads.map((thread) => {
    const { threadId, aliasIds = [], title, createdAt = 0 } = thread;
    const reportedAs = [threadId, ...aliasIds].find((id) => reports.has(id));
    const report = reportedAs === undefined ? undefined : reports.get(reportedAs);
    const body = report?.result || thread.summary || '';
    return {
      id: `thread:${threadId}`,
      kind: 'thread',
      status: statusOf(thread, report),
      title: displayTaskTitle(title.trim(), createdAt) || t('i18nFinal.thread'),
      summary: plainLine(body) || (thread.status === 'running' ? t('i18nFinal.threadWorking') : ''),
      body,
      pages: [],
      atMs: report?.atMs ?? createdAt,
      startedAtMs: createdAt,
      sessionId: threadId,
    };
  });
}

/** `handoffSessions` are the threads that wait for the user to take over. They come first, then the oldest. */
export function splitLiveThreads(
  items: readonly MemoryActivityItem[],
  handoffSessions: ReadonlySet<string>,
): { live: LiveThreadEntry[]; timeline: MemoryActivityItem[] } {
  const live: LiveThreadEntry[] = [];
  const timeline: MemoryActivityItem[] = [];
  for (const item of items) {
    const handoff = item.kind === 'thread' && handoffSessions.has(item.sessionId ?? '');
    if (!handoff && !(item.kind === 'thread' && item.status === 'running')) {
      timeline.push(item);
      continue;
    }
    live.push({ item: handoff ? { ...item, status: 'waiting' } : item, handoff });
  }
  live.sort(
    (a, b) => Number(b.handoff) - Number(a.handoff) || startOfActivity(a.item) - startOfActivity(b.item),
  );
  return { live, timeline };
}

export function startOfActivity({ startedAtMs, atMs }: MemoryActivityItem): number {
  return startedAtMs ?? atMs;
}

/** Each tool call, followed by those of the agent that it started. */
export function stepsFromMessages(messages: readonly DisplayMessage[]): ActivityStep[] {
  return stepsInOrder([...messages].sort(inLedgerOrder));
}

function stepsInOrder(messages: readonly DisplayMessage[]): ActivityStep[] {
  return messages.flatMap((message) => {
    if (message.kind !== 'tool-call') return [];
    const { id, tool, children } = message;
    const label = wobbaStepLabel(tool);
    const step: ActivityStep = {
      id,
      // In Chinese, the label says that the step goes on.
      label: tool.state === 'running' ? label : label.replace(/^正在/, ''),
      state: tool.state,
      ...resultOf(tool),
    };
    return [step, ...stepsInOrder(children)];
  });
}

function statusOf({ status }: WobbaThread, report: ChildThreadReport | undefined) {
  if (status === 'running' || status === 'stopped') return status;
  return report?.status ?? (status === 'waiting' ? 'done' : status);
}

const resultOf = rememberEach(({ result }: ToolCall): Pick<ActivityStep, 'result' | 'detail'> => {
  const text = resultText(result).trim();
  return { result: plainLine(text, RESULT_LINE_MAX), detail: cutText(text, RESULT_MAX) };
});
