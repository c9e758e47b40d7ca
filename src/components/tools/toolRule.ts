/** What the rules of a known tool are given, and how they read the input of a call, which may hold anything. */
import type { Metadata } from '@/sync/session/sessionMetadata';
import type { DisplayMessage, ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { isJsonObject } from '@/utils/json';

export type ToolRuleContext = {
  tool: ToolCall;
  metadata: Metadata | null;
  /** The side chain that the call opened. */
  messages?: readonly DisplayMessage[];
};

export type ToolRule<T> = (context: ToolRuleContext) => T;

export function inputOf(tool: Pick<ToolCall, 'input'>): Readonly<Record<string, unknown>> {
  return isJsonObject(tool.input) ? tool.input : {};
}

/** A text that isn't blank; null for anything else. */
export function textIn(value: unknown): string | null {
  return typeof value === 'string' && value.trim() ? value : null;
}

export function shorten(text: string, max: number): string {
  return text.length > max ? `${text.slice(0, max)}...` : text;
}

export function hostOf(url: string): string | null {
  try {
    return new URL(url).hostname || null;
  } catch {
    return null;
  }
}
