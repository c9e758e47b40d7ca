/** Other users of the server and how they stand to the signed-in one. */
import { z } from 'zod';

/** "requested": the signed-in user has sent a request; "pending": the other user waits for their answer. */
export const RelationshipStatusSchema = z.enum(['none', 'requested', 'pending', 'friend', 'rejected']);

export type RelationshipStatus = z.infer<typeof RelationshipStatusSchema>;

export const UserProfileSchema = z.object({
  id: z.string(),
  firstName: z.string(),
  lastName: z.string().nullable(),
  avatar: z
    .object({
      path: z.string(),
      url: z.string(),
      width: z.number().optional(),
      height: z.number().optional(),
      thumbhash: z.string().optional(),
    })
    .nullable(),
  username: z.string(),
  bio: z.string().nullable(),
  status: RelationshipStatusSchema,
});

export type UserProfile = z.infer<typeof UserProfileSchema>;

/** The server's event about a relationship that has changed. */
export const RelationshipUpdatedEventSchema = z.object({
  fromUserId: z.string(),
  toUserId: z.string(),
  status: RelationshipStatusSchema,
  action: z.enum(['created', 'updated', 'deleted']),
  fromUser: UserProfileSchema.optional(),
  toUser: UserProfileSchema.optional(),
  timestamp: z.number(),
});

export type RelationshipUpdatedEvent = z.infer<typeof RelationshipUpdatedEventSchema>;

export function isFriend(status: RelationshipStatus): boolean {
  return status === 'friend';
}

/** The name of another user; that of the signed-in one is in `settings/profile`. */
export function getDisplayName({ firstName, lastName, username }: UserProfile): string {
  return [firstName, lastName].filter(Boolean).join(' ') || username;
}
