import { SignInNotice } from '@/components/machines/SignInNotice';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { LoadedView } from '@/components/ui/LoadedView';
import { isCloudSyncEnabled } from '@/config/runtimeCapabilities';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import type { UserProfile } from '@/sync/account/userProfile';
import {
  useAcceptedFriends,
  useFriendRequests,
  useFriendsLoaded,
  useRequestedFriends,
} from '@/sync/store/socialHooks';
import { storage } from '@/sync/store/storage';
import { sync } from '@/sync/sync';
import { t } from '@/text';
import { openUser, UserCard } from './UserCard';

export function FriendsScreen() {
  const friends = useAcceptedFriends();
  const hasLoaded = useFriendsLoaded();
  const isSignedIn = useIsSignedIn();
  const isWaiting = isSignedIn && isCloudSyncEnabled() && !hasLoaded;
  const load = useKeyedLoad(isWaiting ? 'friends' : null, awaitFriends);
  return (
    <ItemList testID="screen-friends">
      <Users title={t('friends.pendingRequests')} users={useFriendRequests()} />
      <Users title={t('friends.requestPending')} users={useRequestedFriends()} />
      {friends.length > 0 ? (
        <Users title={t('friends.myFriends')} users={friends} />
      ) : (
        <ItemGroup title={t('friends.myFriends')}>
          {!isSignedIn ? (
            <SignInNotice />
          ) : isWaiting ? (
            <LoadedView load={load}>{() => null}</LoadedView>
          ) : (
            <CenteredNotice icon={null} hint={t('friends.noFriendsYet')} />
          )}
        </ItemGroup>
      )}
    </ItemList>
  );
}

/** The sync engine loads the friends. After a failure, it would wait for its next connection before it tries again. */
async function awaitFriends(): Promise<void> {
  await sync.friendsSync.invalidateAndAwait();
  if (!storage.getState().friendsLoaded) throw new Error('Failed to get friends list');
}

function Users({ title, users }: { title: string; users: readonly UserProfile[] }) {
  if (users.length === 0) return null;
  return (
    <ItemGroup title={title}>
      {users.map((user) => (
        <UserCard key={user.id} user={user} onPress={() => openUser(user)} />
      ))}
    </ItemGroup>
  );
}
