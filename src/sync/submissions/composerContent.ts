/** What a composer holds, and how it changes when a message leaves it or comes back. */
import type { ComposerAttachment } from '../attachments/composerAttachments';
import { type ComposerImage, MAX_IMAGES_PER_MESSAGE } from '../attachments/composerImage';
import type { ReplyTo } from '../transcript/records/messageMeta';
import type { ActivatedSkill, OutboxMessage } from './outboxMessage';

export type ComposerContent = {
  /** As typed, untrimmed. */
  text: string;
  /** They travel inside the message. An attachment of the same id carries each as a file too. */
  images: readonly ComposerImage[];
  skills: readonly ActivatedSkill[];
  attachments: readonly ComposerAttachment[];
  /** The message is to start a goal. */
  goalMode: boolean;
  /** In tokens. */
  goalBudget: number | null;
  replyTo: ReplyTo | null;
};

export const EMPTY_COMPOSER: ComposerContent = {
  text: '',
  images: [],
  skills: [],
  attachments: [],
  goalMode: false,
  goalBudget: null,
  replyTo: null,
};

/** The words that can answer what the composer quotes; null when the message holds more than words. */
export function plainReply({ text, images, skills, attachments, goalMode }: ComposerContent): string | null {
  return images.length + skills.length + attachments.length === 0 && !goalMode ? text.trim() || null : null;
}

/** Puts a message back in front of the composer's current content. */
export function withMessageBack(current: ComposerContent, message: OutboxMessage): ComposerContent {
  const { text, images, skills, attachments, replyTo, goalMode, goalBudget } = message;
  return {
    text: current.text.trim() ? [text, current.text].filter((part) => part.trim()).join('\n\n') : text,
    images: [...images, ...current.images].slice(0, MAX_IMAGES_PER_MESSAGE),
    skills: joined(skills, current.skills),
    attachments: joined(attachments, current.attachments),
    replyTo: replyTo ?? current.replyTo,
    goalMode: goalMode || current.goalMode,
    goalBudget: goalMode ? goalBudget : current.goalBudget,
  };
}

/** Removes what was sent, and keeps what was added to the composer meanwhile. */
export function withoutSent(current: ComposerContent, sent: ComposerContent): ComposerContent {
  const isSameGoal = current.goalMode === sent.goalMode && current.goalBudget === sent.goalBudget;
  return {
    text: current.text.startsWith(sent.text)
      ? current.text.slice(sent.text.length).trimStart()
      : current.text,
    images: current.images.filter((image) => !sent.images.includes(image)),
    skills: current.skills.filter((skill) => !sent.skills.includes(skill)),
    attachments: current.attachments.filter(({ id }) => !sent.attachments.some((other) => other.id === id)),
    replyTo: current.replyTo === sent.replyTo ? null : current.replyTo,
    goalMode: !isSameGoal && current.goalMode,
    goalBudget: isSameGoal ? null : current.goalBudget,
  };
}

function joined<Item extends { id: string }>(first: readonly Item[], then: readonly Item[]): Item[] {
  return [...first, ...then.filter(({ id }) => !first.some((other) => other.id === id))];
}
