/** Asks the server for the user's friends and for other users, and changes how the user stands to them. */
import { z } from 'zod';
import { type UserProfile, UserProfileSchema } from '../account/userProfile';
import { isServerAvailable } from '../server/serverConfig';
import { askServer } from './askServer';

const UserAnswerSchema = z.object({ user: UserProfileSchema });
const FriendsAnswerSchema = z.object({ friends: z.array(UserProfileSchema) });
const UsersAnswerSchema = z.object({ users: z.array(UserProfileSchema) });

/** One profile that can't be read gives up the list. */
export async function getFriendsList(): Promise<UserProfile[]> {
  if (!isServerAvailable()) return [];
  return askServer('/v1/friends', {
    failure: 'Failed to get friends list',
    read: (answer) => FriendsAnswerSchema.safeParse(answer).data?.friends ?? [],
  });
}

/** Null for a user whom the server doesn't know; undefined when it can't be told whether it does. */
export async function findUser(userId: string): Promise<UserProfile | null | undefined> {
  if (!isServerAvailable()) return undefined;
  return askServer<UserProfile | null | undefined>(`/v1/user/${encodeURIComponent(userId)}`, {
    failure: 'Failed to get user profile',
    refusals: { 404: () => null },
    read: (answer) => UserAnswerSchema.safeParse(answer).data?.user,
  });
}

export async function getUserProfile(userId: string): Promise<UserProfile | null> {
  return (await findUser(userId)) ?? null;
}

export async function searchUsersByUsername(query: string): Promise<UserProfile[]> {
  if (!isServerAvailable()) return [];
  return askServer(`/v1/user/search?${new URLSearchParams({ query })}`, {
    failure: 'Failed to search users',
    refusals: { 404: () => [] },
    read: (answer) => UsersAnswerSchema.safeParse(answer).data?.users ?? [],
  });
}

/** Also accepts the other user's request. Gives the other user as they stand now; null when the server refuses. */
export function sendFriendRequest(userId: string): Promise<UserProfile | null> {
  return changeFriendship('/v1/friends/add', userId, 'Failed to add friend');
}

/** Also takes back the user's own request and declines the other user's. */
export function removeFriend(userId: string): Promise<UserProfile | null> {
  return changeFriendship('/v1/friends/remove', userId, 'Failed to remove friend');
}

async function changeFriendship(path: string, uid: string, failure: string): Promise<UserProfile | null> {
  if (!isServerAvailable()) return null;
  return askServer<UserProfile | null>(path, {
    failure,
    body: { uid },
    refusals: { 404: () => null },
    read: (answer) => UserAnswerSchema.safeParse(answer).data?.user ?? null,
  });
}
