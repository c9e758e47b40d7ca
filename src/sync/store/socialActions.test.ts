/*
 * Runs the friend actions on the shared store, with `me` as the account's own id, and checks which
 * entries of `friends` are left. The updates form a chain in which each builds on what the ones
 * before it stored, so their order matters.
 */
import { expect, test } from 'vitest';
import type { RelationshipUpdatedEvent, UserProfile } from '../account/userProfile';
import { profileDefaults } from '../settings/profile';
import { storage } from './storage';

const user = (id: string, status: UserProfile['status']): UserProfile => ({
  id,
  status,
  firstName: id,
  lastName: null,
  avatar: null,
  username: id,
  bio: null,
});

test('a changed relationship is stored under the other user, whoever changed it', () => {
  storage.setState({ profile: { ...profileDefaults, id: 'me' } });
  const { applyFriends, applyRelationshipUpdate, getFriend, getAcceptedFriends } = storage.getState();
  applyFriends([user('ada', 'requested'), user('bob', 'friend')]);
  const change = (event: Partial<RelationshipUpdatedEvent>) =>
    applyRelationshipUpdate({
      fromUserId: 'ada',
      toUserId: 'me',
      status: 'friend',
      action: 'updated',
      timestamp: 1,
      ...event,
    });

  // `me` is the receiver here, so the entry goes under `ada` with the profile in `fromUser`.
  change({ fromUser: user('ada', 'friend'), toUser: user('me', 'friend') });
  // Now `me` is the sender, and the profile of `cyd` is taken from `toUser`.
  change({ fromUserId: 'me', toUserId: 'cyd', toUser: user('cyd', 'requested') });
  // This event carries no profile, so there is nothing to store for `stranger`.
  change({ fromUserId: 'stranger' });
  expect(getAcceptedFriends().map(({ id }) => id)).toEqual(['ada', 'bob']);
  expect([getFriend('cyd')?.status, getFriend('me'), getFriend('stranger')]).toEqual([
    'requested',
    undefined,
    undefined,
  ]);

  // Either sign is enough to remove a friend: the status `none` with the action `updated` here,
  // and the action `deleted` with the status `friend` in the next call.
  change({ fromUserId: 'me', toUserId: 'bob', status: 'none' });
  change({ action: 'deleted' });
  expect([...storage.getState().friends.keys()]).toEqual(['cyd']);
});
