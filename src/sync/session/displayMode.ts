/** How a conversation is shown: compact, as a chat with an agent persona, or full, with all that the agent does. */
import { WOBBA_AGENT_KIND } from './conversationLineage';

export type DisplayMode = 'compact' | 'full';

export type DisplayModeInput = {
  agentKind?: string | null;
  /** The conversation is one of a persona's family, or shown as one. */
  belongsToWobba?: boolean;
  wobbaId?: string | null;
};

export function isDisplayMode(value: unknown): value is DisplayMode {
  return value === 'compact' || value === 'full';
}

export function defaultDisplayMode({ agentKind, belongsToWobba, wobbaId }: DisplayModeInput): DisplayMode {
  return agentKind === WOBBA_AGENT_KIND || belongsToWobba || wobbaId?.trim() ? 'compact' : 'full';
}

/** `override` is what the user or the machine has set for this conversation. */
export function resolveDisplayMode({
  override,
  ...input
}: DisplayModeInput & { override?: unknown }): DisplayMode {
  return isDisplayMode(override) ? override : defaultDisplayMode(input);
}
