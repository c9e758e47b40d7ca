/** One notice of the account's feed. */
import { z } from 'zod';

export const FeedBodySchema = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('friend_request'), uid: z.string() }),
  z.object({ kind: z.literal('friend_accepted'), uid: z.string() }),
  z.object({ kind: z.literal('text'), text: z.string() }),
  z.object({
    kind: z.literal('hosted_machine'),
    hostedMachineId: z.string(),
    notice: z.enum(['expiring-soon', 'expired', 'pre-archive', 'pre-purge']),
    sitePrefix: z.string(),
    text: z.string(),
  }),
]);

export type FeedBody = z.infer<typeof FeedBodySchema>;

export const FeedItemSchema = z.object({
  id: z.string(),
  body: FeedBodySchema,
  /** Items that share it stand for one notice. */
  repeatKey: z.string().nullable(),
  cursor: z.string(),
  createdAt: z.number(),
  /** Larger is newer. */
  counter: z.number(),
});

export type FeedItem = z.infer<typeof FeedItemSchema>;

/** A cursor is two characters and a decimal counter. */
export function feedCounter(cursor: string): number {
  return Number.parseInt(cursor.slice(2), 10);
}
