/** A message of the user's as a transcript record, for the time until the machine's own record of it arrives. */
import { nowOf } from '@/utils/otherClocks';
import { resolveSentFrom } from '@/utils/sentFrom';
import type { ComposerImage } from '../attachments/composerImage';
import { foldPermissionMode } from '../settings/permissionModes';
import { storage } from '../store/storage';
import type { Session } from '../store/types';
import {
  type BubbleAttachment,
  type MessageMeta,
  MessageMetaSchema,
  type ReplyTo,
} from '../transcript/records/messageMeta';
import type { NormalizedMessage } from '../transcript/records/normalizedMessage';

export type UserRecord = Extract<NormalizedMessage, { role: 'user' }>;

export type SentImage = Pick<ComposerImage, 'media_type' | 'data'>;

export type SentMessage = {
  text: string;
  /** Shown in place of the text. */
  displayText?: string;
  images?: readonly SentImage[];
  replyTo?: ReplyTo;
  attachments?: readonly BubbleAttachment[];
};

export function userRecord(
  id: string,
  { text, displayText, images = [], replyTo, attachments = [] }: SentMessage,
  session: Session,
  meta: MessageMeta,
): UserRecord {
  return {
    id,
    createdAt: timeOfNext(session.id),
    role: 'user',
    isSidechain: false,
    content: userContent(text, images),
    meta: {
      sentFrom: resolveSentFrom(),
      permissionMode: foldPermissionMode(session.permissionMode),
      reasoningEffort: readEffort(session.runtimeEffort),
      ...(displayText !== undefined && { displayText }),
      ...(replyTo && { replyTo }),
      ...(attachments.length > 0 && { attachments: [...attachments] }),
      ...meta,
    },
  };
}

export function userContent(text: string, images: readonly SentImage[]): UserRecord['content'] {
  if (images.length === 0) return { type: 'text', text };
  return [
    ...images.map(({ media_type, data }) => ({
      type: 'image' as const,
      source: { type: 'base64' as const, media_type, data },
    })),
    ...(text.trim() ? [{ type: 'text' as const, text }] : []),
  ];
}

/**
 * By the machine's clock, so that what the agent writes later stands below a message that never arrived. Even while that
 * clock is unknown, what the user writes stands below what they have read.
 */
export function timeOfNext(sessionId: string): number {
  const { sessions, sessionMessages } = storage.getState();
  const newest = sessionMessages.get(sessionId)?.messages.at(-1);
  return Math.max(nowOf(sessions.get(sessionId)?.metadata?.machineId), (newest?.createdAt ?? 0) + 1);
}

/**
 * When a message was written, by the machine's clock, so that it is shown in its old place again. If that place is not loaded
 * yet, the message stands behind the first loaded row, since older pages join before that.
 */
export function timeWritten(sessionId: string, createdAt: number): number {
  const { sessions, sessionMessages } = storage.getState();
  const written = nowOf(sessions.get(sessionId)?.metadata?.machineId, createdAt);
  const { messages: [oldest] = [], hasOlderMessages } = sessionMessages.get(sessionId) ?? {};
  return oldest && hasOlderMessages ? Math.max(written, oldest.createdAt + 1) : written;
}

/** Vendors have efforts of their own, of which transcripts know nothing. */
function readEffort(effort: string): MessageMeta['reasoningEffort'] {
  return MessageMetaSchema.safeParse({ reasoningEffort: effort }).data?.reasoningEffort ?? 'default';
}
