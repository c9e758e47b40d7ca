/** What the card of a tool's call shows in its header, and whether there is anything to open. */
import { knownTools, knownToolTitle } from './knownTools';
import type { ToolIcon } from './toolIcons';
import type { ToolRuleContext } from './toolRule';
import { formatMCPTitle, hasToolValue } from './toolText';
import { hasToolUseError } from './toolUseErrors';

export type ToolCardPresentation = {
  title: string;
  /** A word on the call, right behind the title. */
  status: string | null;
  subtitle: string | null;
  /** Null for a tool that has none of its own. */
  icon: ToolIcon | null;
  tip: string | null;
  isMcp: boolean;
  /** The call ended badly: it was refused or called off, or it failed. */
  ending: 'refused' | 'failed' | null;
  /** There is nothing to open. */
  isMinimal: boolean;
  /** The result tells what went wrong. */
  hasError: boolean;
  /** The tool's own view tells it, so that the card needn't. */
  viewShowsError: boolean;
};

/** Null for a tool that shows no card. */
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
    title: isMcp ? formatMCPTitle(name) : knownToolTitle(context) || name,
    status: known?.extractStatus?.(context) || null,
    subtitle: known?.extractSubtitle?.(context) || null,
    icon: known?.icon ?? null,
    tip: known?.extractTip?.(context) || null,
    isMcp,
    ending: isRejected || isCalledOff ? 'refused' : hasFailed ? 'failed' : null,
    isMinimal: (isCalledOff && !isRejected) || (minimal ?? isMcp),
    hasError: hasFailed && !isRejected && !isCalledOff && hasToolValue(tool.result),
    viewShowsError: known?.hideDefaultError ?? false,
  };
}
