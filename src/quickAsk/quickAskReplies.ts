/**
 * Quick ask in the short texts of a phone's own views, such as a notification: the question, and how its answer begins.
 * No build has such a view yet, so nothing calls this.
 */
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';

export const QUICK_ASK_IMAGE_ONLY_PROMPT = '请看看这张截图，告诉我你看到了什么。';

const SUMMARY_MAX_CHARACTERS = 80;

export type QuickAskActivity = {
  id: string;
  /** The conversation that answers. */
  sessionId: string;
  /** In epoch ms, by this device's clock. */
  startedAt: number;
};

export type AgentReply = { at: number; text: string };

export type QuickAskSessionState = {
  thinking: boolean;
  lastReply: AgentReply | null;
  /** How far the clock of the machine, which dates the replies, is ahead of this device's. */
  leadMs?: number;
};

export function quickAskMessageText(text: string, hasImage: boolean): string {
  return text.trim() || (hasImage ? QUICK_ASK_IMAGE_ONLY_PROMPT : '');
}

export function lastAgentReply(messages: readonly DisplayMessage[]): AgentReply | null {
  let last: AgentReply | null = null;
  for (const message of messages) {
    if (message.kind !== 'agent-text' || message.isThinking || message.isInterim) continue;
    if (message.text.trim() === '' || (last && message.createdAt <= last.at)) continue;
    last = { at: message.createdAt, text: message.text };
  }
  return last;
}

/** The questions that are answered, each with one line of the answer. */
export function finishedQuickAskActivities(
  activities: readonly QuickAskActivity[],
  states: ReadonlyMap<string, QuickAskSessionState>,
): { id: string; summary: string }[] {
  return activities.flatMap(({ id, sessionId, startedAt }) => {
    const { thinking = true, lastReply = null, leadMs = 0 } = states.get(sessionId) ?? {};
    if (thinking || !lastReply || lastReply.at <= startedAt + leadMs) return [];
    return { id, summary: quickAskSummary(lastReply.text) };
  });
}

/** One plain line of a Markdown text. */
export function quickAskSummary(markdown: string, maxCharacters = SUMMARY_MAX_CHARACTERS): string {
  const text = markdown
    .replace(/```.*?```/gs, ' ')
    .replace(/`([^`]*)`/g, '$1')
    .replace(/!\[[^\]]*\]\([^)]*\)/g, ' ')
    .replace(/\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/^\s{0,3}(?:#{1,6}|[-*+]|\d+\.)\s+/gm, '')
    .replace(/[*_~]/g, '')
    .replace(/\s+/g, ' ')
    .trim();
  // Cut by whole characters, since half an emoji would show as a broken one.
  const characters = [...text];
  if (characters.length <= maxCharacters) return text;
  return `${characters.slice(0, maxCharacters - 1).join('')}…`;
}
