/** Hooks for other users, the account's feed and its todos. */
import { useShallow } from 'zustand/react/shallow';
import { rememberEach } from '@/utils/remember';
import type { FeedItem } from '../account/feedItem';
import type { TodoItem, TodoState } from '../account/todoState';
import type { RelationshipStatus, UserProfile } from '../account/userProfile';
import { useStorage } from './storage';
import type { StorageState } from './types';

type Friends = StorageState['friends'];
type UserId = string | null | undefined;

const NOBODY: readonly UserProfile[] = [];
const NO_TODOS: readonly TodoItem[] = [];

export function useFriends(): Friends {
  return useStorage(useShallow((state) => state.friends));
}

export function useFriend(userId: UserId): UserProfile | undefined {
  return useStorage(useShallow((state) => state.friends.get(userId ?? '')));
}

export function useAcceptedFriends(): readonly UserProfile[] {
  return useFriendsWithStatus('friend');
}

/** Those who wait for the user's answer. */
export function useFriendRequests(): readonly UserProfile[] {
  return useFriendsWithStatus('pending');
}

/** Those whose answer the user waits for. */
export function useRequestedFriends(): readonly UserProfile[] {
  return useFriendsWithStatus('requested');
}

export function useFriendsLoaded(): boolean {
  return useStorage((state) => state.friendsLoaded);
}

export function useFeedLoaded(): boolean {
  return useStorage((state) => state.feedLoaded);
}

/** Null for a user whom the server doesn't know, undefined until they are looked up. */
export function useUser(userId: UserId): UserProfile | null | undefined {
  return useStorage(useShallow((state) => state.users.get(userId ?? '')));
}

/** The newest first. */
export function useFeedItems(): readonly FeedItem[] {
  return useStorage(useShallow((state) => state.feedItems));
}

// Computed once for each state of the todos, and not at every write to the store.
const openTodosOf = rememberEach(({ undoneOrder, todos }: TodoState) =>
  undoneOrder.flatMap((id) => todos.get(id) ?? []),
);

/** In the user's order, without those that are done. */
export function useOpenTodos(): readonly TodoItem[] {
  return useStorage(useShallow(({ todoState }) => (todoState ? openTodosOf(todoState) : NO_TODOS)));
}

export function useTodo(id: string): TodoItem | undefined {
  return useStorage((state) => state.todoState?.todos.get(id));
}

function useFriendsWithStatus(status: RelationshipStatus): readonly UserProfile[] {
  return useStorage(useShallow((state) => byStatus(state.friends).get(status) ?? NOBODY));
}

const byStatus = rememberEach((friends: Friends) => {
  const groups = new Map<RelationshipStatus, UserProfile[]>();
  for (const friend of friends.values()) {
    const group = groups.get(friend.status);
    if (group) group.push(friend);
    else groups.set(friend.status, [friend]);
  }
  return groups;
});
