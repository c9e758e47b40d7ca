/*
 * Feeds reaction events through sanitizing and folding, then reads the result as badges or as the
 * user's own reaction. The events are built with rising or deliberately mixed numbers, because
 * `seq` alone decides which one counts, not the position in the list.
 */
import { expect, test } from 'vitest';
import {
  badgesFor,
  foldReactions,
  type ReactionEvent,
  type ReactionFold,
  sanitizeReactionEvents,
  userHasReacted,
} from './reactions';

const EMPTY: ReactionFold = new Map();
const reaction = (seq: number, change: Partial<ReactionEvent> = {}): ReactionEvent => ({
  seq,
  messageId: 'm1',
  emoji: '👍',
  actor: 'user',
  action: 'add',
  createdAt: '',
  ...change,
});

test('the newest event counts, in whichever order events arrive', () => {
  // The removal with 3 is older, and the one with an equal 5 isn't newer, so the first event
  // stands.
  const events = [reaction(5), reaction(3, { action: 'remove' }), reaction(5, { action: 'remove' })];
  expect(userHasReacted(foldReactions(EMPTY, events), 'm1', '👍')).toBe(true);
  const added = foldReactions(EMPTY, [reaction(3, { action: 'remove' }), reaction(5)]);
  const removed = foldReactions(added, [reaction(6, { action: 'remove' })]);
  expect([added, removed].map((fold) => userHasReacted(fold, 'm1', '👍'))).toEqual([true, false]);
  // The removed entry keeps its 6, so a late 5 is ignored and the very same fold comes back.
  expect(foldReactions(removed, [reaction(5)])).toBe(removed);
});

test('a message has one badge for each emoji, in the order of the palette', () => {
  // The crab came first but is not in the palette, so it sorts last. The id 'm12' begins with 'm1'
  // and must not match it: the separator after the id in the key prevents that.
  const fold = foldReactions(EMPTY, [
    reaction(1, { emoji: '🦀' }),
    reaction(2, { emoji: '🔥' }),
    reaction(3),
    reaction(4, { actor: 'agent' }),
    reaction(5, { emoji: '🎉' }),
    reaction(6, { emoji: '🎉', action: 'remove' }),
    reaction(7, { messageId: 'm12', emoji: '👀' }),
  ]);
  expect(badgesFor(fold, 'm1')).toEqual([
    { emoji: '👍', byUser: true, byAgent: true },
    { emoji: '🔥', byUser: true, byAgent: false },
    { emoji: '🦀', byUser: true, byAgent: false },
  ]);
  expect(badgesFor(undefined, 'm1')).toEqual([]);
});

test('events that are not understood are dropped', () => {
  // A missing `createdAt` is no reason to drop an event: it becomes an empty string, just as
  // `reaction` has it.
  const { createdAt: _, ...undated } = reaction(1);
  const odd = [{ actor: 'system' }, { seq: '5' }, { action: 'toggle' }, { emoji: null }];
  const received = [
    undated,
    null,
    ...odd.map((change) => ({ ...reaction(2), ...change })),
    { ...reaction(3), x: 1 },
  ];
  expect(sanitizeReactionEvents(received)).toEqual([reaction(1), reaction(3)]);
  expect(sanitizeReactionEvents({ 0: reaction(1) })).toEqual([]);
});
