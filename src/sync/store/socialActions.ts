/** The account's relations to other users, its feed, todos and features. */
import { withEntry, withoutEntry } from '@/utils/mapEntries';
import { isFriend } from '../account/userProfile';
import type { SocialActions, StorageGet, StorageSet } from './actionTypes';
import { enginePort } from './enginePort';
import { mergeFeedItems } from './feedItems';

export function createSocialActions(set: StorageSet, get: StorageGet): SocialActions {
  return {
    applyAccountFeatures: (accountFeatures) => set({ accountFeatures }),
    applyTodos: (todoState) => set({ todoState, todosLoaded: true }),

    // Merges into the stored friends: a known id gets the new profile, and a friend who is missing
    // from the list stays. A shorter list therefore removes nobody.
    applyFriends: (friends) =>
      set((state) => ({
        friends: new Map([...state.friends, ...friends.map((friend) => [friend.id, friend] as const)]),
        friendsLoaded: true,
      })),

    applyRelationshipUpdate: ({ fromUserId, toUserId, fromUser, toUser, status, action }) =>
      set(({ friends, profile }) => {
        // An event names two users, and the one who isn't the account is the one to store. From
        // `me` to `cyd` this gives `cyd` and `toUser`; from `ada` to `me` it gives `ada` and
        // `fromUser`. The profile must be in the store by then, as the account's id is compared
        // with the sender's.
        const [otherId, other] = fromUserId === profile.id ? [toUserId, toUser] : [fromUserId, fromUser];
        if (action === 'deleted' || status === 'none') return { friends: withoutEntry(friends, otherId) };
        return { friends: other ? withEntry(friends, otherId, other) : friends };
      }),

    getFriend: (userId) => get().friends.get(userId),
    getAcceptedFriends: () => [...get().friends.values()].filter(({ status }) => isFriend(status)),

    applyUsers: (users) => set((state) => ({ users: new Map([...state.users, ...users]) })),
    getUser: (userId) => get().users.get(userId),
    assumeUsers: (userIds) => enginePort.assumeUsers(userIds),

    // An empty page leaves the stored items as they are, because spreading `false` adds no fields,
    // but the feed still counts as loaded.
    applyFeedItems: (items) =>
      set((state) => ({ ...(items.length > 0 && mergeFeedItems(state, items)), feedLoaded: true })),
    clearFeed: () =>
      set({
        feedItems: [],
        feedHead: null,
        feedTail: null,
        feedHasMore: false,
        feedLoaded: false,
        friendsLoaded: false,
      }),
  };
}
