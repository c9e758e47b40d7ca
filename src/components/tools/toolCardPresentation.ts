/** What the card of a tool's call shows in its header, and whether there is anything to open. */
import { revealHidden } from '@/utils/revealHidden';
import { knownTools, knownToolTitle } from './knownTools';
import type { ToolIcon } from './toolIcons';
import type { ToolRuleContext } from './toolRule';
import { formatMCPTitle, hasToolValue } from './toolText';
import { hasToolUseError } from './toolUseErrors';

export type ToolCardPresentation = {
  title: string;
  /** A short text about the call, right after the title. */
  status: string | null;
  subtitle: string | null;
  /** Null for a tool that has none of its own. */
  icon: ToolIcon | null;
  tip: string | null;
  isMcp: boolean;
  /** Set when the call was refused or cancelled, or has failed. */
  ending: 'refused' | 'failed' | null;
  /** There is nothing to open. */
  isMinimal: boolean;
  /** The result says what went wrong. */
  hasError: boolean;
  /** The tool's own view shows the error, so the card doesn't. */
  viewShowsError: boolean;
};

/** Null for a tool that shows no card. Its words stand above the request for permission, so they are as honest. */
export function toolCardPresentation(context: ToolRuleContext): ToolCardPresentation | null {
  const { tool } = context;
  const name = tool.name || 'unknown';
  const known = knownTools.get(name);
  if (known?.hidden) return null;

  const isMcp = name.startsWith('mcp__');
  const minimal = typeof known?.minimal === 'function' ? known.minimal(context) : known?.minimal;
  const permission = tool.permission?.status;
  const isRejected = permission === 'denied' || permission === 'canceled';
  const hasFailed = tool.state === 'error';
  const isCalledOff = hasFailed && hasToolUseError(tool.result);
  return {
    title: revealHidden(isMcp ? formatMCPTitle(name) : knownToolTitle(context) || name),
    status: revealHidden(known?.extractStatus?.(context) ?? '') || null,
    subtitle: revealHidden(known?.extractSubtitle?.(context) ?? '') || null,
    icon: known?.icon ?? null,
    tip: known?.extractTip?.(context) || null,
    isMcp,
    ending: isRejected || isCalledOff ? 'refused' : hasFailed ? 'failed' : null,
    isMinimal: (isCalledOff && !isRejected) || (minimal ?? isMcp),
    hasError: hasFailed && !isRejected && !isCalledOff && hasToolValue(tool.result),
    viewShowsError: known?.hideDefaultError ?? false,
  };
}
