/** A copy of the composer's content at the moment of sending. */
import { z } from 'zod';
import { withoutHiddenValues } from '@/utils/hiddenValues';
import { listOf, optionalText } from '@/utils/lenient';
import { type ComposerAttachment, normalizeAttachments } from '../attachments/composerAttachments';
import type { ComposerImage } from '../attachments/composerImage';
import type { ReplyTo } from '../transcript/records/messageMeta';

export type ActivatedSkill = { id: string; name: string; description: string; instructions?: string };

/** Without a question, the words answer the card as a whole. */
type AnsweredCard = { cardId: string; questionId?: string };

export type OutboxMessage = {
  /** Also the id of the submission, of the optimistic bubble and of the transcript's row. */
  id: string;
  /** As typed, untrimmed. */
  text: string;
  images: ComposerImage[];
  skills: ActivatedSkill[];
  attachments: ComposerAttachment[];
  replyTo?: ReplyTo;
  /** Set when the text answers a card, to whose machine it then goes as an answer. */
  answers?: AnsweredCard;
  /** The message starts a goal. */
  goalMode: boolean;
  goalBudget: number | null;
  createdAt: number;
};

type ComposedFields = Omit<OutboxMessage, 'attachments' | 'replyTo' | 'answers' | 'createdAt'> & {
  attachments?: ComposerAttachment[];
  replyTo?: ReplyTo | null;
};

export function composeOutboxMessage(fields: ComposedFields, now = Date.now()): OutboxMessage {
  const { id, text, images, skills, attachments = [], replyTo, goalMode, goalBudget } = fields;
  return {
    id,
    text,
    images,
    skills,
    attachments,
    ...(replyTo && { replyTo }),
    goalMode,
    goalBudget,
    createdAt: now,
  };
}

export function isEmptyOutboxSubmission(
  text: string,
  images: readonly ComposerImage[],
  skills: readonly ActivatedSkill[],
  attachments: readonly ComposerAttachment[] = [],
): boolean {
  return text.trim() === '' && images.length + skills.length + attachments.length === 0;
}

const QueuedImagesSchema = listOf(
  z
    .object({
      uri: z.string().catch(''),
      media_type: z.string(),
      data: z.string(),
      name: optionalText,
      id: optionalText,
    })
    // A file of the device on which the message was written can't be shown on this one.
    .transform((image) =>
      /^(?:data|https?):/.test(image.uri)
        ? image
        : { ...image, uri: `data:${image.media_type};base64,${image.data}` },
    ),
);

/** A message as a machine's queue hands it back. */
export type PendingQueueEntry = Omit<OutboxMessage, 'images' | 'skills' | 'attachments'> & {
  images?: unknown;
  skills?: unknown;
  attachments?: unknown;
};

export function normalizePendingQueueMessage(entry: PendingQueueEntry): OutboxMessage {
  const images = QueuedImagesSchema.parse(entry.images);
  return {
    ...entry,
    images,
    skills: Array.isArray(entry.skills) ? entry.skills : [],
    attachments: normalizeAttachments(entry.attachments).map((attachment) => {
      const paired = images.find(({ id }) => id === attachment.id);
      return paired ? { ...attachment, thumbUri: paired.uri } : attachment;
    }),
  };
}

/** Larger images are slow to send twice. */
const REPEATED_URI_MAX_LENGTH = 100_000;

/**
 * The message as it is sent to the machine's queue. In browsers the address of an image contains its bytes once more,
 * and so does the preview of the file that it is paired with. Whoever reads the queue creates both again, except for older
 * versions of the app, which then show no image.
 */
export function withImagesOnce({ images, attachments, ...rest }: OutboxMessage): OutboxMessage {
  const repeats = (uri: string | undefined, pairId: string | undefined) =>
    !!uri?.startsWith('data:') &&
    uri.length > REPEATED_URI_MAX_LENGTH &&
    images.some(({ id }) => id !== undefined && id === pairId);
  return {
    ...rest,
    images: images.map((image) => (repeats(image.uri, image.id) ? { ...image, uri: '' } : image)),
    attachments: attachments.map((attachment) =>
      repeats(attachment.thumbUri, attachment.id) ? { ...attachment, thumbUri: undefined } : attachment,
    ),
  };
}

/**
 * The message as the device keeps it. Pictures would soon fill the store, and without them the message shows the names of the
 * files with which they are paired.
 */
export function keptPart({ attachments, ...rest }: OutboxMessage): OutboxMessage {
  return {
    ...rest,
    text: withoutHiddenValues(rest.text),
    images: [],
    attachments: attachments.map(({ data: _data, thumbUri: _thumbUri, ...attachment }) => attachment),
  };
}
