import { Modal } from '@/modal';
import type { UserProfile } from '@/sync/account/userProfile';
import { sendFriendRequest } from '@/sync/api/apiFriends';
import { storage } from '@/sync/store/storage';
import { sync } from '@/sync/sync';
import { t } from '@/text';
import { trackFriendsConnect } from '@/track/tracking';

/**
 * Sends a friend request, or accepts one. Resolves with the updated user, or with null if it failed and the
 * user was informed.
 */
export async function requestFriendship(userId: string): Promise<UserProfile | null> {
  // The server would refuse this with nothing but a status code.
  if (userId === storage.getState().profile.id) {
    Modal.alert(t('friends.cannotAddYourself'));
    return null;
  }
  const user = await sendFriendRequest(userId);
  if (user) {
    trackFriendsConnect();
    // The server announces the change too, but without a connection the list would stay outdated.
    sync.friendsSync.invalidate();
  } else Modal.alert(t('friends.bothMustHaveGithub'));
  return user;
}
