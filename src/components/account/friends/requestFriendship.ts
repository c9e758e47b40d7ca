import { Modal } from '@/modal';
import type { UserProfile } from '@/sync/account/userProfile';
import { sendFriendRequest } from '@/sync/api/apiFriends';
import { storage } from '@/sync/store/storage';
import { sync } from '@/sync/sync';
import { t } from '@/text';
import { trackFriendsConnect } from '@/track/tracking';

/** Also accepts a request. Gives the user as they stand now, or null once the person was told why it can't be. */
export async function requestFriendship(userId: string): Promise<UserProfile | null> {
  // The server would refuse it with nothing but a status.
  if (userId === storage.getState().profile.id) {
    Modal.alert(t('friends.cannotAddYourself'));
    return null;
  }
  const user = await sendFriendRequest(userId);
  if (user) {
    trackFriendsConnect();
    // The server tells of the change too, but a lost connection would keep the old list.
    sync.friendsSync.invalidate();
  } else Modal.alert(t('friends.bothMustHaveGithub'));
  return user;
}
