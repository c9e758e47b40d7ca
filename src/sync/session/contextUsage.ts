/** How full a session's context window is, and how near the point at which the conversation is compressed. */
import { formatNumber } from '@/text/formatNumber';
import type { Session } from '../store/types';

export type CompressionInfo = {
  /** The tokens in use now. */
  contextTokens: number;
  /** Where the conversation gets compressed. */
  compressionThreshold: number;
  /** Of the window, not of the threshold. */
  percentage: number;
  color: string;
  /** Such as "45K/200K". */
  text: string;
};

export type ContextFields = Pick<
  Session,
  'contextTokens' | 'contextWindowTokens' | 'autoCompactTokenLimit' | 'compressionThreshold' | 'latestUsage'
>;

const TRIGGER_OF_WINDOW = 0.4;
const WARNING_OF_TRIGGER = 0.85;

const COMPRESSING_COLOR = '#FF3B30';
const WARNING_COLOR = '#FF9500';

export function resolveCompressionInfo(session: ContextFields, defaultColor: string): CompressionInfo | null {
  const used = session.contextTokens ?? session.latestUsage?.contextSize ?? 0;
  const window = contextWindowForSession(session);
  if (!Number.isFinite(used) || window === null) return null;
  const trigger = compressionTriggerForSession(session, window);
  const usage = { contextTokens: used, compressionThreshold: trigger };
  return {
    ...usage,
    percentage: Math.round((used / window) * 100),
    color: used >= trigger ? COMPRESSING_COLOR : isNearCompression(usage) ? WARNING_COLOR : defaultColor,
    text: `${shortCount(used)}/${shortCount(window)}`,
  };
}

export function isNearCompression({
  contextTokens,
  compressionThreshold,
}: Pick<CompressionInfo, 'contextTokens' | 'compressionThreshold'>): boolean {
  return contextTokens >= Math.floor(compressionThreshold * WARNING_OF_TRIGGER);
}

export function contextWindowForSession({ contextWindowTokens }: ContextFields): number | null {
  return isPositive(contextWindowTokens) ? contextWindowTokens : null;
}

/** A threshold that the machine reports counts where the window can reach it. */
export function compressionTriggerForSession(session: ContextFields, window: number): number {
  const { autoCompactTokenLimit, compressionThreshold } = session;
  if (isPositive(autoCompactTokenLimit) && autoCompactTokenLimit <= window) return autoCompactTokenLimit;
  if (isPositive(compressionThreshold) && compressionThreshold < window) return compressionThreshold;
  return Math.floor(window * TRIGGER_OF_WINDOW);
}

function isPositive(count: number | undefined): count is number {
  return count !== undefined && Number.isFinite(count) && count > 0;
}

function shortCount(count: number): string {
  if (count >= 10_000_000) return `${Math.round(count / 1_000_000)}M`;
  if (count >= 1_000_000) return `${formatNumber(Math.round(count / 100_000) / 10, 1)}M`;
  return count >= 1000 ? `${Math.round(count / 1000)}K` : String(count);
}
