/** What the conversation screen hands to its composer. Without a callback, the control that would call it is not there. */
import type { Ref } from 'react';
import type { TypedReplyMeaning } from '@/components/decisions/answeringView';
import type { MultiTextInputHandle } from '@/components/ui/MultiTextInput';
import type { ComposerAttachment } from '@/sync/attachments/composerAttachments';
import type { ComposerImage } from '@/sync/attachments/composerImage';
import type { LlmProfile } from '@/sync/models/llmProfile';
import type { GoalAction } from '@/sync/ops/interactions';
import type { Skill } from '@/sync/ops/skills';
import type { GoalState } from '@/sync/session/goalState';
import type { Metadata } from '@/sync/session/sessionMetadata';
import type { OutboxMessage } from '@/sync/submissions/outboxMessage';
import type { ReplyTo } from '@/sync/transcript/records/messageMeta';
import type { Suggestion } from './suggestionList';

export type AgentInputHandle = MultiTextInputHandle;

/** One line above the composer: how the conversation or its connection is doing. */
export type ComposerStatusLine = {
  text: string;
  dotColor: string;
  isPulsing?: boolean;
  /** Makes a button of the line. */
  onPress?: () => void;
  /** Stands underlined behind the text. */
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
  /** As the plugin names it. */
  icon?: string;
  event: { type: string; url: string };
};

type ContentProps = {
  value: string;
  /** Every edit, also by a chosen suggestion or command. */
  onChangeText: (text: string) => void;
  placeholder?: string;
  pendingImages?: readonly ComposerImage[];
  onAddImage?: (image: ComposerImage) => void;
  onRemoveImage?: (index: number) => void;
  /** The model takes images. */
  supportsVision?: boolean;
  pendingAttachments?: readonly ComposerAttachment[];
  onAddAttachment?: (attachment: ComposerAttachment) => void;
  onRemoveAttachment?: (id: string) => void;
  onRetryAttachment?: (id: string) => void;
  /** Whether files are dragged over the window. Its identity must last. */
  onFilesOver?: (over: boolean) => void;
  /** The machine is this computer: files are picked by their path. */
  attachmentsUseLocalPaths?: boolean;
  replyTo?: ReplyTo | null;
  onCancelReply?: () => void;
  /** The request that the next reply settles, in words, and how. */
  answeringQuestion?: string | null;
  answeringMeaning?: TypedReplyMeaning;
  onCancelAnswering?: () => void;
};

type SendingProps = {
  onSend: () => void;
  /** Writing stays possible. */
  isSendDisabled?: boolean;
  isSending?: boolean;
  /** Into the running turn; with an empty composer the queued messages. */
  onSteerSend?: () => void;
  queuedMessages?: readonly OutboxMessage[];
  onEditQueued?: (id: string) => void;
  onDeleteQueued?: (id: string) => void;
  onSteerQueued?: (id: string) => void;
  /** The agent works and may be stopped. */
  showAbortButton?: boolean;
  onAbort?: () => Promise<void>;
  /** Starts, stops, retries or cancels dictation, and ends when that is done. Null when the cursor is not known. */
  onMicPress?: (cursor: number | null) => Promise<void>;
};

type SuggestionProps = {
  /** The characters that begin a word for which there are suggestions. */
  autocompletePrefixes?: readonly string[];
  autocompleteSuggestions?: (query: string) => Promise<readonly Suggestion[]>;
  slashSkills?: readonly Skill[];
  onSkillSelect?: (skill: Skill) => void;
  /** Starts the conversation afresh. */
  onClear?: () => void;
};

type AgentProps = {
  llmProfiles?: readonly LlmProfile[];
  /** "default" when none was chosen. */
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
};

type PlusMenuProps = {
  onSkillClick?: () => void;
  activeSkillCount?: number;
  onAgentClick?: () => void;
  agentCount?: number;
  onMcpClick?: () => void;
  activeMcpCount?: number;
  profileId?: string | null;
  onProfileClick?: () => void;
  composerActions?: readonly ComposerAction[];
  /** Calls the persona. */
  onWobbaCall?: () => void;
  /** Height of what covers the top of the screen. */
  topObstruction?: number;
};

type GoalProps = {
  /** The next message starts a goal. */
  goalModeActive?: boolean;
  onGoalModeClick?: () => void;
  onGoalModeClose?: () => void;
  /** The agent lets its goal be paused, changed and cleared. */
  goalControlSupported?: boolean;
  goal?: GoalState | null;
  onGoalAction?: (action: GoalAction) => Promise<void>;
};

export type AgentInputProps = ContentProps &
  SendingProps &
  SuggestionProps &
  AgentProps &
  PlusMenuProps &
  GoalProps & {
    ref?: Ref<AgentInputHandle>;
    sessionId?: string;
    metadata?: Metadata | null;
    /** The compact chat with a persona. */
    wobbaIm?: boolean;
    /** The conversation stands inside the dock of decision cards. */
    decisionDockSessionId?: string | null;
    connectionStatus?: ComposerStatusLine | null;
    /** Null when there is no machine. */
    machineName?: string | null;
    onMachineClick?: () => void;
    currentPath?: string | null;
    onPathClick?: () => void;
    /** The least height of the row with the input. */
    minHeight?: number;
  };
