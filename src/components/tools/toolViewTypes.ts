import type { ComponentType } from 'react';
import type { Metadata } from '@/sync/session/sessionMetadata';
import type { DisplayMessage, ToolCall } from '@/sync/transcript/reducer/reducerTypes';

/** What every view of a tool's call is given, and all that it is given. */
export type ToolViewProps = {
  tool: ToolCall;
  metadata?: Metadata | null;
  /** The side chain that the call opened. */
  messages: readonly DisplayMessage[];
  sessionId?: string;
};

export type ToolViewComponent = ComponentType<ToolViewProps>;
