/** Fetches the user's friends and other users, and changes the user's relationships with them. */
import { z } from 'zod';
import { type UserProfile, UserProfileSchema } from '../account/userProfile';
import { isServerAvailable } from '../server/serverConfig';
import { askServer } from './askServer';

const UserResponseSchema = z.object({ user: UserProfileSchema });
const FriendsResponseSchema = z.object({ friends: z.array(UserProfileSchema) });
const UsersSearchResponseSchema = z.object({ users: z.array(UserProfileSchema) });

/** Empty if a single profile can't be read. */
export async function getFriendsList(): Promise<UserProfile[]> {
  if (!isServerAvailable()) return [];
  return askServer('/v1/friends', {
    failure: 'Failed to get friends list',
    read: (answer) => FriendsResponseSchema.safeParse(answer).data?.friends ?? [],
  });
}

/** Null for a user whom the server doesn't know; undefined when that is not known. */
export async function findUser(userId: string): Promise<UserProfile | null | undefined> {
  if (!isServerAvailable()) return undefined;
  return askServer<UserProfile | null | undefined>(`/v1/user/${encodeURIComponent(userId)}`, {
    failure: 'Failed to get user profile',
    refusals: { 404: () => null },
    read: (answer) => UserResponseSchema.safeParse(answer).data?.user,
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
    read: (answer) => UsersSearchResponseSchema.safeParse(answer).data?.users ?? [],
  });
}

/** Also accepts the other user's request. Resolves to the other user's updated profile, or null when the server refuses. */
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
    repeatable: true,
    failure,
    body: { uid },
    refusals: { 404: () => null },
    read: (answer) => UserResponseSchema.safeParse(answer).data?.user ?? null,
  });
}
