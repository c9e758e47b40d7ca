/** Emoji that the user and the agent put on messages: events of a machine, folded into the current reactions. */
import { z } from 'zod';

export const MESSAGE_REACTIONS_CAPABILITY = 'message-reactions.v1';

/** The emoji in the picker. Badges have the same order. */
export const REACTION_PALETTE: readonly string[] = [
  '👍',
  '❤️',
  '😂',
  '😮',
  '😢',
  '🙏',
  '🎉',
  '👀',
  '✅',
  '🔥',
  '👏',
  '💯',
];

const ReactionEventSchema = z.object({
  /** Newer events have larger numbers. */
  seq: z.number(),
  messageId: z.string(),
  emoji: z.string(),
  actor: z.enum(['user', 'agent']),
  action: z.enum(['add', 'remove']),
  createdAt: z.string().catch(''),
});

export type ReactionEvent = z.infer<typeof ReactionEventSchema>;

/**
 * The newest event for each message, emoji and actor. A removed reaction keeps its entry, so that an older event
 * that arrives later is known to be older.
 */
export type ReactionFold = ReadonlyMap<string, { seq: number; add: boolean }>;

export type ReactionBadge = { emoji: string; byUser: boolean; byAgent: boolean };

const SEPARATOR = '\0';

const keyOf = (messageId: string, emoji: string, actor: ReactionEvent['actor']) =>
  [messageId, emoji, actor].join(SEPARATOR);

export function sanitizeReactionEvents(value: unknown): ReactionEvent[] {
  if (!Array.isArray(value)) return [];
  return value.flatMap((entry) => ReactionEventSchema.safeParse(entry).data ?? []);
}

/** Returns the same fold if the events change nothing. */
export function foldReactions(fold: ReactionFold, events: readonly ReactionEvent[]): ReactionFold {
  let changed: Map<string, { seq: number; add: boolean }> | null = null;
  for (const { messageId, emoji, actor, action, seq } of events) {
    const key = keyOf(messageId, emoji, actor);
    const known = (changed ?? fold).get(key);
    if (known && known.seq >= seq) continue;
    changed ??= new Map(fold);
    changed.set(key, { seq, add: action === 'add' });
  }
  return changed ?? fold;
}

/** The keys of a message's current reactions, in the order in which they came. */
export function standingReactions(fold: ReactionFold | undefined, messageId: string): string[] {
  const keys: string[] = [];
  for (const [key, { add }] of fold ?? []) {
    if (add && key.startsWith(messageId + SEPARATOR)) keys.push(key);
  }
  return keys;
}

export function badgesOf(standing: readonly string[]): ReactionBadge[] {
  const badges = new Map<string, ReactionBadge>();
  for (const key of standing) {
    const [, emoji = '', actor] = key.split(SEPARATOR);
    const badge = badges.get(emoji) ?? { emoji, byUser: false, byAgent: false };
    badge[actor === 'user' ? 'byUser' : 'byAgent'] = true;
    badges.set(emoji, badge);
  }
  return [...badges.values()].sort((a, b) => paletteIndex(a.emoji) - paletteIndex(b.emoji));
}

/** Emoji beyond the palette come last. */
function paletteIndex(emoji: string): number {
  const index = REACTION_PALETTE.indexOf(emoji);
  return index === -1 ? REACTION_PALETTE.length : index;
}

export function badgesFor(fold: ReactionFold | undefined, messageId: string): ReactionBadge[] {
  return badgesOf(standingReactions(fold, messageId));
}

export function userHasReacted(fold: ReactionFold | undefined, messageId: string, emoji: string): boolean {
  return fold?.get(keyOf(messageId, emoji, 'user'))?.add ?? false;
}
