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

/** Puts a message back before what the composer holds by now. */
export function withMessageBack(held: ComposerContent, message: OutboxMessage): ComposerContent {
  const { text, images, skills, attachments, replyTo, goalMode, goalBudget } = message;
  return {
    text: held.text.trim() ? [text, held.text].filter((part) => part.trim()).join('\n\n') : text,
    images: [...images, ...held.images].slice(0, MAX_IMAGES_PER_MESSAGE),
    skills: joined(skills, held.skills),
    attachments: joined(attachments, held.attachments),
    replyTo: replyTo ?? held.replyTo,
    goalMode: goalMode || held.goalMode,
    goalBudget: goalMode ? goalBudget : held.goalBudget,
  };
}

/** Takes away what was sent, and leaves what came into the composer meanwhile. */
export function withoutSent(held: ComposerContent, sent: ComposerContent): ComposerContent {
  const isSameGoal = held.goalMode === sent.goalMode && held.goalBudget === sent.goalBudget;
  return {
    text: held.text.startsWith(sent.text) ? held.text.slice(sent.text.length).trimStart() : held.text,
    images: held.images.filter((image) => !sent.images.includes(image)),
    skills: held.skills.filter((skill) => !sent.skills.includes(skill)),
    attachments: held.attachments.filter(({ id }) => !sent.attachments.some((other) => other.id === id)),
    replyTo: held.replyTo === sent.replyTo ? null : held.replyTo,
    goalMode: !isSameGoal && held.goalMode,
    goalBudget: isSameGoal ? null : held.goalBudget,
  };
}

function joined<Item extends { id: string }>(first: readonly Item[], then: readonly Item[]): Item[] {
  return [...first, ...then.filter(({ id }) => !first.some((other) => other.id === id))];
}
