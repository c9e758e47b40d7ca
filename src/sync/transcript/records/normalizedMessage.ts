/** The one form in which every transcript record reaches the reducer, whichever agent wrote it. */
import type { MessageMeta } from './messageMeta';

export type NormalizedMessage = {
  id: string;
  /** The place in the transcript's ledger of the row that the record came in. */
  seq?: number;
  createdAt: number;
  /** Belongs to a sub-agent's side chain. */
  isSidechain: boolean;
  meta?: MessageMeta;
} & (
  | { role: 'user'; content: UserTextBlock | UserBlock[] }
  | { role: 'agent'; content: NormalizedAgentContent[]; usage?: TokenUsage }
  | { role: 'event'; content: AgentEvent }
);

type UserTextBlock = { type: 'text'; text: string };

export type UserImageSource =
  | { type: 'base64'; media_type: string; data: string }
  | { type: 'file_ref'; file_id: string; media_type: string }
  /** Kept by the machine and fetched by id. */
  | { type: 'object_ref'; object_id: string; message_id: string; media_type: string };

export type UserBlock = UserTextBlock | { type: 'image'; source: UserImageSource };

export type TokenUsage = {
  input_tokens: number;
  output_tokens: number;
  cache_creation_input_tokens?: number;
  cache_read_input_tokens?: number;
  service_tier?: string;
};

export type AgentEvent =
  | { type: 'switch'; mode: 'local' | 'remote' }
  | { type: 'message'; message: string }
  /** `endsAt` in seconds since the epoch. */
  | { type: 'limit-reached'; endsAt: number }
  | { type: 'ready' };

/** Where an item stands in its agent's stream. */
type StreamPlace = {
  uuid: string;
  /** The element that it follows. */
  parentUUID: string | null;
  /** The call of the sub-agent to whose side chain it belongs. */
  parentToolUseId?: string | null;
};

export type NormalizedAgentContent =
  | AgentTextItem
  | AgentThinkingItem
  | AgentToolCallItem
  | AgentToolCallDeltaItem
  | AgentToolResultItem
  | AgentSidechainItem
  | AgentImageItem;

export type AgentTextError = { message: string; recoverable: boolean; code?: string; turnId?: string };

export type AgentTextItem = StreamPlace & {
  type: 'text';
  text: string;
  /** A text on the way to the turn's answer. */
  interim?: boolean;
  error?: AgentTextError;
};

export type AgentThinkingItem = StreamPlace & { type: 'thinking'; thinking: string };

export type AgentToolCallItem = StreamPlace & {
  type: 'tool-call';
  /** The call id. */
  id: string;
  name: string;
  input?: unknown;
  description: string | null;
};

export type AgentToolCallDeltaItem = StreamPlace & {
  type: 'tool-call-delta';
  /** The call id. */
  id: string;
  /** A partial input, to be merged into the call's. */
  patch?: unknown;
};

export type ToolResultPermissions = {
  date: number;
  result: 'approved' | 'denied';
  mode?: string;
  allowedTools?: string[];
  decision?: PermissionDecision;
};

export type PermissionDecision = 'approved' | 'approved_for_session' | 'denied' | 'abort';

export type AgentToolResultItem = StreamPlace & {
  type: 'tool-result';
  tool_use_id: string;
  content?: unknown;
  is_error: boolean;
  permissions?: ToolResultPermissions;
};

type AgentSidechainItem = {
  type: 'sidechain';
  uuid: string;
  /** The task that opened the side chain. */
  prompt: string;
  parentToolUseId?: string | null;
};

export type AgentImageItem = StreamPlace & {
  type: 'image';
  message_id: string;
  source?: { type: string; media_type: string; data: string };
  object_id?: string;
  mime_type?: string;
  byte_size?: number;
  unavailable?: boolean;
  image_url?: string;
  image_path?: string;
  file_path?: string;
  display_only?: boolean;
};
