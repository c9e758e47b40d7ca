/** What travels with a message beside its text: how it was sent, what it answers, its attachment chips. */
import { z } from 'zod';
import { PermissionModeSchema } from '@/sync/settings/permissionModes';

const BubbleAttachmentSchema = z.object({
  name: z.string(),
  /** Where the file lies on the machine. */
  path: z.string().optional(),
  kind: z.enum(['image', 'file']),
  mime: z.string().optional(),
  size: z.number().optional(),
});

/** A chip of a sent message. */
export type BubbleAttachment = z.infer<typeof BubbleAttachmentSchema>;

const ReplyToSchema = z.object({ messageId: z.string().optional(), excerpt: z.string() });

/** The message that another one answers. */
export type ReplyTo = z.infer<typeof ReplyToSchema>;

export const MessageMetaSchema = z.object({
  /** The client that wrote the message. */
  sentFrom: z.string().optional(),
  permissionMode: PermissionModeSchema.optional(),
  reasoningEffort: z.enum(['default', 'low', 'medium', 'high', 'xhigh', 'max']).optional(),
  fastMode: z.boolean().optional(),
  model: z.string().nullish(),
  fallbackModel: z.string().nullish(),
  customSystemPrompt: z.string().nullish(),
  appendSystemPrompt: z.string().nullish(),
  allowedTools: z.array(z.string()).nullish(),
  disallowedTools: z.array(z.string()).nullish(),
  /** What the bubble shows in place of the sent text. */
  displayText: z.string().optional(),
  replyTo: ReplyToSchema.optional(),
  attachments: z.array(BubbleAttachmentSchema).optional(),
  /** Only on bubbles of messages that the transcript doesn't hold yet. */
  deliveryState: z.enum(['sending', 'failed', 'unconfirmed']).optional(),
  deliveryError: z.string().optional(),
});

export type MessageMeta = z.infer<typeof MessageMetaSchema>;
