/** What a composed message becomes on its way to the agent, and what its bubble shows instead. */
import { bubbleAttachmentsFromComposer } from '../attachments/bubbleAttachments';
import { type ComposerAttachment, effectiveAttachmentPath } from '../attachments/composerAttachments';
import type { ComposerImage } from '../attachments/composerImage';
import { buildAttachmentPrefixedText } from '../attachments/pathLines';
import type { BubbleAttachment, ReplyTo } from '../transcript/records/messageMeta';
import type { ActivatedSkill, OutboxMessage } from './outboxMessage';
import { skillBlock, withSkillNames } from './skillBlocks';

export type InitialGoal = { objective: string; tokenBudget?: number };

export type OutboxSendPayload = {
  text: string;
  /** Absent when the text goes out as it was typed. */
  displayText?: string;
  initialGoal?: InitialGoal;
  attachments?: BubbleAttachment[];
};

export function buildOutboxSendPayload(
  typed: string,
  skills: readonly ActivatedSkill[],
  goalMode: boolean,
  goalBudget: number | null | undefined,
  attachments: readonly ComposerAttachment[] = [],
  images: readonly ComposerImage[] = [],
): OutboxSendPayload {
  const written = typed.trim() ? typed : '';
  const paths = attachments.flatMap((attachment) => effectiveAttachmentPath(attachment) || []);
  const chips = bubbleAttachmentsFromComposer(attachments, images);

  let text = written;
  let displayText: string | undefined;
  if (skills.length > 0) {
    text = [...skills.map(skillBlock), ...(typed ? [typed] : [])].join('\n\n');
    displayText = withSkillNames(
      skills.map(({ name }) => name),
      typed,
    );
  } else if (paths.length > 0) {
    displayText = written;
  }

  return {
    text: buildAttachmentPrefixedText(paths, text),
    ...(displayText !== undefined && { displayText }),
    ...(goalMode && written && { initialGoal: goalOf(written, goalBudget) }),
    ...(chips.length > 0 && { attachments: chips }),
  };
}

export type OutboxDispatch = OutboxSendPayload & {
  images?: Pick<ComposerImage, 'media_type' | 'data'>[];
  localId: string;
  replyTo?: ReplyTo;
};

/** The arguments of a message that is handed to the agent at once, past the machine's queue. */
export function buildOutboxDispatch(message: OutboxMessage): OutboxDispatch {
  const { id, text, images, skills, attachments, replyTo, goalMode, goalBudget } = message;
  return {
    ...buildOutboxSendPayload(text, skills, goalMode, goalBudget, attachments, images),
    ...(images.length > 0 && { images: images.map(({ media_type, data }) => ({ media_type, data })) }),
    localId: id,
    ...(replyTo && { replyTo }),
  };
}

function goalOf(written: string, tokenBudget: number | null | undefined): InitialGoal {
  return { objective: written.trim(), ...(tokenBudget != null && { tokenBudget }) };
}
