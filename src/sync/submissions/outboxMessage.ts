/** A copy of what the composer held at the moment of sending. */
import type { ComposerAttachment } from '../attachments/composerAttachments';
import type { ComposerImage } from '../attachments/composerImage';
import type { ReplyTo } from '../transcript/records/messageMeta';

export type ActivatedSkill = { id: string; name: string; description: string; instructions?: string };

export type OutboxMessage = {
  /** Also the id of the submission, of the optimistic bubble and of the transcript's row. */
  id: string;
  /** As typed, untrimmed. */
  text: string;
  images: ComposerImage[];
  skills: ActivatedSkill[];
  attachments: ComposerAttachment[];
  replyTo?: ReplyTo;
  /** The message starts a goal. */
  goalMode: boolean;
  goalBudget: number | null;
  createdAt: number;
};
