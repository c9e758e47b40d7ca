/** The props that the conversation screen passes to its composer. A control whose callback is missing is hidden. */
import type { Ref } from 'react';
import type { TypedReplyMeaning } from '@/components/decisions/answeringView';
import type { MultiTextInputHandle } from '@/components/ui/MultiTextInput';
import type { ComposerAttachment } from '@/sync/attachments/composerAttachments';
import type { ComposerImage } from '@/sync/attachments/composerImage';
import type { LlmProfile } from '@/sync/models/llmProfile';
import type { Skill } from '@/sync/ops/skills';
import type { GoalState } from '@/sync/session/goalState';
import type { Metadata } from '@/sync/session/sessionMetadata';
import type { OutboxMessage } from '@/sync/submissions/outboxMessage';
import type { ReplyTo } from '@/sync/transcript/records/messageMeta';
import type { ApplyGoalAction } from './goal/goalMenu';
import type { Suggestion } from './suggestionList';

export type AgentInputHandle = MultiTextInputHandle;

/** The line above the composer about the state of the conversation or its connection. */
export type ComposerStatusLine = {
  text: string;
  color: string;
  dotColor: string;
  isPulsing?: boolean;
  /** Makes the line pressable. */
  onPress?: () => void;
  /** An underlined label after the text. */
  actionLabel?: string;
  /** How full the model's context is. */
  compressionInfo?: { text: string; color: string };
};

/** An entry that a host plugin adds to the plus menu. */
export type ComposerAction = {
  id: string;
  pluginId?: string;
  title: string;
  description?: string;
  /** The name of an icon, as the plugin gives it. */
  icon?: string;
  event: { type: string; url: string };
};

/** The message that the user is writing. */
export type ContentProps = {
  value: string;
  /** Called for every edit, including those by a chosen suggestion or command. */
  onChangeText: (text: string) => void;
  placeholder?: string;
  isSending?: boolean;
  pendingImages?: readonly ComposerImage[];
  onAddImage?: (image: ComposerImage) => void;
  onRemoveImage?: (index: number) => void;
  /** Whether the model accepts images. */
  supportsVision?: boolean;
  pendingAttachments?: readonly ComposerAttachment[];
  onAddAttachment?: (attachment: ComposerAttachment) => void;
  onRemoveAttachment?: (id: string) => void;
  onRetryAttachment?: (id: string) => void;
  /** Called with whether files are being dragged over the window. Its identity must be stable. */
  onFilesOver?: (over: boolean) => void;
  /** The agent runs on this computer, so that files can be attached by their path. */
  attachmentsUseLocalPaths?: boolean;
  replyTo?: ReplyTo | null;
  onCancelReply?: () => void;
  /** The request that the next reply will answer, and what the reply means for it. */
  answeringQuestion?: string | null;
  answeringMeaning?: TypedReplyMeaning;
  /** Why an earlier try to send the reply may not have arrived. */
  answeringFailure?: string;
  onCancelAnswering?: () => void;
};

/** Sending, the queued messages, and the running turn. */
type SendingProps = {
  onSend: () => void;
  /** Why nothing can be sent for now. The user can still write. */
  refusal?: string;
  /** Sends the message into the running turn, or the queued messages if the composer is empty. */
  onSteerSend?: () => void;
  queuedMessages?: readonly OutboxMessage[];
  onEditQueued?: (id: string) => void;
  onDeleteQueued?: (id: string) => void;
  onSteerQueued?: (id: string) => void;
  /** Whether the agent is working and can be stopped. */
  showAbortButton?: boolean;
  onAbort?: () => Promise<void>;
  /** Starts, stops, retries or cancels dictation, and resolves when that is done. `cursor` is null if it is unknown. */
  onMicPress?: (cursor: number | null) => Promise<void>;
};

/** The suggestions that show while the user types. */
export type SuggestionProps = {
  /** The characters with which a word must start to get suggestions. */
  autocompletePrefixes?: readonly string[];
  autocompleteSuggestions?: (query: string) => Promise<readonly Suggestion[]>;
  slashSkills?: readonly Skill[];
  onSkillSelect?: (skill: Skill) => void;
  /** Starts the conversation over. */
  onClear?: () => void;
};

/** The settings of the agent. */
export type AgentProps = {
  llmProfiles?: readonly LlmProfile[];
  /** "default" if no profile was chosen. */
  selectedLlmProfileId?: string | null;
  llmDefaultProfileId?: string | null;
  onLlmProfileChange?: (profileId: string) => void;
  onModelPress?: () => void;
  runtimeEffort?: string | null;
  runtimeEffortLevels?: readonly string[];
  onEffortPress?: () => void;
  fastMode?: boolean;
  fastModeSupported?: boolean;
  onFastModeChange?: (fastMode: boolean) => void;
  permissionMode?: string | null;
  onPermissionModeChange?: (mode: string) => void;
  activeMcpCount?: number;
  onMcpClick?: () => void;
};

/** Further entries of the plus menu. */
type PlusMenuProps = {
  onSkillClick?: () => void;
  activeSkillCount?: number;
  onAgentClick?: () => void;
  agentCount?: number;
  profileId?: string | null;
  onProfileClick?: () => void;
  composerActions?: readonly ComposerAction[];
  /** Calls the persona. */
  onWobbaCall?: () => void;
};

export type GoalProps = {
  /** The next message starts a goal. */
  goalModeActive?: boolean;
  onGoalModeClick?: () => void;
  onGoalModeClose?: () => void;
  /** Whether the agent's goal can be paused, changed and cleared. */
  goalControlSupported?: boolean;
  goal?: GoalState | null;
  onGoalAction?: ApplyGoalAction;
};

export type AgentInputProps = {
  ref?: Ref<AgentInputHandle>;
  sessionId?: string;
  metadata?: Metadata | null;
  /** The compact chat with a persona. */
  wobbaIm?: boolean;
  /** Set if the composer belongs to the dock of decision cards. */
  decisionDockSessionId?: string | null;
  connectionStatus?: ComposerStatusLine | null;
  /** Null if there is no machine. */
  machineName?: string | null;
  onMachineClick?: () => void;
  currentPath?: string | null;
  onPathClick?: () => void;
  /** The minimum height of the row with the input. */
  minHeight?: number;
  /** The height of whatever covers the top of the screen. */
  topObstruction?: number;

  content: ContentProps;
  sending: SendingProps;
  suggestions?: SuggestionProps;
  agent?: AgentProps;
  plusMenu?: PlusMenuProps;
  goal?: GoalProps;
};
