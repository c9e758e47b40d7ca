/** What travels with a message beside its text: how it was sent, what it answers, its attachment chips. */
import { PermissionModeSchema } from '../../settings/permissionModes';
import {
  bySchema,
  checkedBy,
  closedRecord,
  flag,
  listOf,
  nullish,
  number,
  oneOf,
  optional,
  type ReadBy,
  text,
} from './fieldReaders';

const readBubbleAttachment = closedRecord({
  name: text,
  /** The file's path on the machine. */
  path: optional(text),
  kind: oneOf('image', 'file'),
  mime: optional(text),
  size: optional(number),
});

/** A chip of a sent message. */
export type BubbleAttachment = ReadBy<typeof readBubbleAttachment>;

const readReplyTo = closedRecord({ messageId: optional(text), excerpt: text });

/** The message that another one answers. */
export type ReplyTo = ReadBy<typeof readReplyTo>;
export const ReplyToSchema = checkedBy(readReplyTo);

export const readMessageMeta = closedRecord({
  /** The client that wrote the message. */
  sentFrom: optional(text),
  permissionMode: optional(bySchema(PermissionModeSchema)),
  reasoningEffort: optional(oneOf('default', 'low', 'medium', 'high', 'xhigh', 'max')),
  fastMode: optional(flag),
  model: nullish(text),
  fallbackModel: nullish(text),
  customSystemPrompt: nullish(text),
  appendSystemPrompt: nullish(text),
  allowedTools: nullish(listOf(text)),
  disallowedTools: nullish(listOf(text)),
  /** What the bubble shows in place of the sent text. */
  displayText: optional(text),
  replyTo: optional(readReplyTo),
  attachments: optional(listOf(readBubbleAttachment)),
  /** Only on bubbles of messages that the transcript doesn't contain yet. */
  deliveryState: optional(oneOf('sending', 'failed', 'unconfirmed')),
  deliveryError: optional(text),
});

export type MessageMeta = ReadBy<typeof readMessageMeta>;
export const MessageMetaSchema = checkedBy(readMessageMeta);
