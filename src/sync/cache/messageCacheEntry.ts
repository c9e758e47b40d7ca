/** Entries of the message cache: their keys, how a stored text is read and how a new page is written. */
import { z } from 'zod';
import { withoutHiddenValues } from '@/utils/hiddenValues';
import { parseJson } from '@/utils/json';
import { inLedgerOrder } from '@/utils/ledgerOrder';
import { numberOrNull } from '@/utils/lenient';

/** One visible page of a transcript: the first paint never needs more. */
const PAGE_SIZE = 50;

/** The longest JSON text of an entry, and what all entries may take before the oldest are evicted. */
export const MESSAGE_CACHE_MAX_LENGTH = 3_145_728;

const KEY_PREFIX = 'session:';
const KEY_SUFFIX = ':messages';

export type CachedMessage = {
  id: string;
  seq: number | null;
  createdAt: number;
  role: 'user' | 'assistant';
  text: string;
  attachments?: readonly unknown[];
};

/** A transcript row as a machine sends it. Fields that the cache does not read may follow. */
export type MessageToCache = Omit<CachedMessage, 'seq'> & { seq?: number | null };

export type MessageCacheEntry = {
  messages: CachedMessage[];
  meta: { lastAccessedAt: number; maxSeq: number; hasOlderMessages?: boolean };
};

const storedMessageSchema = z.object({
  id: z.string(),
  seq: numberOrNull,
  createdAt: z.number(),
  role: z.enum(['user', 'assistant']),
  text: z.string(),
  attachments: z.unknown().optional(),
});

const storedEntrySchema = z.object({
  messages: z.array(z.unknown()),
  meta: z
    .object({ lastAccessedAt: z.unknown(), maxSeq: z.unknown(), hasOlderMessages: z.unknown() })
    .partial(),
});

export function messageCacheKey(scope: string | null, machineId: string, sessionId: string): string {
  const owner = scope === null ? sessionId : JSON.stringify([scope, machineId, sessionId]);
  return KEY_PREFIX + owner + KEY_SUFFIX;
}

export function isMessageCacheKey(key: string): boolean {
  return key.startsWith(KEY_PREFIX) && key.endsWith(KEY_SUFFIX);
}

/** Whether the key belongs to an entry of the session, on any machine. */
export function isMessageCacheKeyOf(key: string, scope: string | null, sessionId: string): boolean {
  if (scope === null) return key === messageCacheKey(null, '', sessionId);
  if (!isMessageCacheKey(key)) return false;
  const owner = parseJson(key.slice(KEY_PREFIX.length, -KEY_SUFFIX.length));
  return Array.isArray(owner) && owner[0] === scope && owner[2] === sessionId;
}

/** Null when the text is too long or is no entry; messages that do not qualify are left out. */
export function parseMessageCacheEntry(text: string): MessageCacheEntry | null {
  if (text.length > MESSAGE_CACHE_MAX_LENGTH) return null;
  const stored = storedEntrySchema.safeParse(parseJson(text));
  if (!stored.success) return null;
  const messages = stored.data.messages.flatMap(readMessage).sort(inLedgerOrder);
  const { lastAccessedAt, maxSeq, hasOlderMessages } = stored.data.meta;
  return {
    messages,
    meta: {
      lastAccessedAt: typeof lastAccessedAt === 'number' ? lastAccessedAt : 0,
      maxSeq: typeof maxSeq === 'number' ? maxSeq : maxSequence(messages),
      ...(typeof hasOlderMessages === 'boolean' && { hasOlderMessages }),
    },
  };
}

export type EntryUpdate = {
  /** The highest sequence number that the caller has seen, also outside these rows. */
  maxSeq?: number;
  hasOlderMessages?: boolean;
};

/** The rows replace the stored ones, which a rewind may have removed or which may lie before a gap. */
export function updateEntry(
  stored: MessageCacheEntry | null,
  rows: readonly MessageToCache[],
  { maxSeq = 0, hasOlderMessages = stored?.meta.hasOlderMessages }: EntryUpdate,
  now: number,
): MessageCacheEntry {
  const messages = rows
    .map((row) => ({ ...row, text: withoutHiddenValues(row.text), seq: row.seq ?? null }))
    .sort(inLedgerOrder)
    .slice(-PAGE_SIZE);
  return {
    messages,
    meta: {
      lastAccessedAt: now,
      maxSeq: Math.max(maxSeq, stored?.meta.maxSeq ?? 0, maxSequence(messages)),
      ...(hasOlderMessages !== undefined && { hasOlderMessages }),
    },
  };
}

export function touchEntry({ messages, meta }: MessageCacheEntry, now: number): MessageCacheEntry {
  return { messages, meta: { ...meta, lastAccessedAt: now, maxSeq: maxSequence(messages, meta.maxSeq) } };
}

/** The highest sequence number among the messages; if none has one, the number of messages. */
function maxSequence(messages: readonly CachedMessage[], floor = 0): number {
  const highest = Math.max(floor, ...messages.map(({ seq }) => seq ?? 0));
  return highest > 0 ? highest : messages.length;
}

export function firstPaintFromCache(
  entry: MessageCacheEntry,
  pageSize = PAGE_SIZE,
): { messages: CachedMessage[]; hasOlderMessages: boolean } {
  const { messages, meta } = entry;
  return {
    messages: messages.slice(-pageSize),
    hasOlderMessages: messages.length > pageSize || meta.hasOlderMessages === true,
  };
}

function readMessage(value: unknown): CachedMessage[] {
  const parsed = storedMessageSchema.safeParse(value);
  if (!parsed.success) return [];
  const { attachments, ...message } = parsed.data;
  return [Array.isArray(attachments) && attachments.length > 0 ? { ...message, attachments } : message];
}
