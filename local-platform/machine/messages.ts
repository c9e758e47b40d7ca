/** A user's message, in the form that a client's outbox sends and in the form that the transcript stores. */
import { z } from 'zod';
import type { ReplyTo, RowAttachment } from './transcript/rows';

export const replyToSchema = z.object({ messageId: z.string().optional(), excerpt: z.string() });

export const pictureSchema = z.looseObject({
  media_type: z.string(),
  data: z.string(),
  id: z.string().optional(),
  uri: z.string().optional(),
});

export type Picture = z.infer<typeof pictureSchema>;

const skillSchema = z.looseObject({
  id: z.string(),
  name: z.string(),
  description: z.string().default(''),
  instructions: z.string().optional(),
});

const outboxAttachmentSchema = z.looseObject({
  id: z.string().optional(),
  name: z.string(),
  mime: z.string().optional(),
  size: z.number().optional(),
  kind: z.enum(['image', 'file']).catch('file'),
  path: z.string().optional(),
  thumbUri: z.string().optional(),
  transfer: z.object({ state: z.string(), remotePath: z.string().optional() }).optional(),
});

export const outboxMessageSchema = z.object({
  id: z.string().min(1),
  text: z.string(),
  images: z.array(pictureSchema).default([]),
  skills: z.array(skillSchema).default([]),
  attachments: z.array(outboxAttachmentSchema).default([]),
  replyTo: replyToSchema.optional(),
  goalMode: z.boolean().default(false),
  goalBudget: z.number().nullable().default(null),
  createdAt: z.number().optional(),
});
export type OutboxMessage = z.infer<typeof outboxMessageSchema>;

type GoalStart = { objective: string; tokenBudget: number | null };

export type UserMessage = {
  id: string;
  /** The text that the agent reads: the paths of attachments, the instructions of skills, then the user's own words. */
  text: string;
  /** Only the user's own words. */
  words: string;
  images: Picture[];
  attachments: RowAttachment[];
  replyTo?: ReplyTo;
  goal?: GoalStart;
};

const skillBlock = ({ id, name, description, instructions }: z.infer<typeof skillSchema>) =>
  [
    `<activated_skill id="${id}" name="${name}">`,
    '  <description>',
    `    ${description}`,
    '  </description>',
    '',
    '  <instructions>',
    instructions ?? description,
    '  </instructions>',
    '</activated_skill>',
  ].join('\n');

type OutboxAttachment = z.infer<typeof outboxAttachmentSchema>;

function effectivePath({ path, transfer }: OutboxAttachment): string | undefined {
  if (transfer?.state === 'failed') return undefined;
  return transfer?.remotePath ?? path;
}

/** Whether an attached picture is also part of the message's images, and so needs no chip. */
const isInline = ({ kind, id, thumbUri }: OutboxAttachment, images: Picture[]) =>
  kind === 'image' && images.some((image) => (id && image.id === id) || (thumbUri && image.uri === thumbUri));

/** Clients recognise their own bubble by its text, so this must build the same text as a client that sends directly. */
export function deliverable(message: OutboxMessage): UserMessage {
  const words = message.text.trim() ? message.text : '';
  const withSkills = [...message.skills.map(skillBlock), ...(message.text ? [message.text] : [])].join(
    '\n\n',
  );
  const body = message.skills.length > 0 ? withSkills : words;
  const sent = message.attachments.flatMap((attachment) => {
    const path = effectivePath(attachment);
    return path ? [{ ...attachment, path }] : [];
  });
  const paths = sent.map(({ path }) => path).join('\n');
  return {
    id: message.id,
    text: paths && body ? `${paths}\n\n${body}` : paths || body,
    words,
    images: message.images,
    attachments: sent.filter((attachment) => !isInline(attachment, message.images)).map(fileAttachment),
    replyTo: message.replyTo,
    goal:
      message.goalMode && words ? { objective: words.trim(), tokenBudget: message.goalBudget } : undefined,
  };
}

type FileAttachment = { name: string; kind: 'image' | 'file'; mime?: string; size?: number; path?: string };

export function fileAttachment({ name, kind, mime, size, path }: FileAttachment): RowAttachment {
  return { kind, name, mime_type: mime, byte_size: size, source: path };
}
