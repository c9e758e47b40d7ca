import type { ComponentType } from 'react';
import type { Metadata } from '@/sync/session/sessionMetadata';
import type { DisplayMessage, ToolCall } from '@/sync/transcript/reducer/reducerTypes';

/** The props of every view of a tool call. */
export type ToolViewProps = {
  tool: ToolCall;
  metadata?: Metadata | null;
  /** The side chain that the call opened. */
  messages: readonly DisplayMessage[];
  sessionId?: string;
};

export type ToolViewComponent = ComponentType<ToolViewProps>;
