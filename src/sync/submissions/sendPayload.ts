/** What a composed message becomes on its way to the agent, and what its bubble shows instead. */
import { bubbleAttachmentsFromComposer } from '../attachments/bubbleAttachments';
import {
  attachmentFromPath,
  type ComposerAttachment,
  effectiveAttachmentPath,
} from '../attachments/composerAttachments';
import type { ComposerImage } from '../attachments/composerImage';
import { shownFileName } from '../attachments/fileNames';
import { buildAttachmentPrefixedText } from '../attachments/pathLines';
import type { BubbleAttachment, ReplyTo } from '../transcript/records/messageMeta';
import type { ActivatedSkill, OutboxMessage } from './outboxMessage';
import { readSkillBlocks, SKILL_TAG, skillBlock, withSkillNames } from './skillBlocks';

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

export type SentText = Pick<OutboxSendPayload, 'text' | 'displayText'>;

/** What the user composed: `buildOutboxSendPayload` makes the same text of it again. */
export function readSentText({
  text,
  displayText,
}: SentText): Pick<OutboxMessage, 'text' | 'skills' | 'attachments'> {
  const asTyped = { text, skills: [], attachments: [] };
  if (displayText === undefined) return asTyped;

  const skillsAt = text.indexOf(SKILL_TAG);
  const { skills, words } = readSkillBlocks(text.slice(Math.max(0, skillsAt)));
  const names = skills.map(({ name }) => name);
  const hasSkills = names.length > 0 && withSkillNames(names, words) === displayText;
  const pathsEnd = hasSkills ? skillsAt : text.length - displayText.length;
  const paths = text.slice(0, pathsEnd).trim().split('\n').filter(Boolean);
  const composed = {
    text: hasSkills ? words : displayText,
    skills: hasSkills ? skills : [],
    attachments: paths.map((path) => ({
      ...attachmentFromPath({ id: path, path }),
      name: shownFileName(path),
    })),
  };
  const again = buildOutboxSendPayload(composed.text, composed.skills, false, null, composed.attachments);
  return again.text === text ? composed : asTyped;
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
