import type { Reaction } from './sessionRecord';

/** Keeps the newest event of each reaction, in the order of their sequence numbers. */
export function withReaction(reactions: readonly Reaction[], event: Omit<Reaction, 'seq'>): Reaction[] {
  const isSame = ({ messageId, emoji, actor }: Reaction) =>
    messageId === event.messageId && emoji === event.emoji && actor === event.actor;
  const seq = (reactions.at(-1)?.seq ?? 0) + 1;
  return [...reactions.filter((reaction) => !isSame(reaction)), { seq, ...event }];
}
