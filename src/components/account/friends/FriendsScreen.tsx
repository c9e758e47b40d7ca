import { StyleSheet } from 'react-native-unistyles';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Text } from '@/components/ui/Text';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import type { UserProfile } from '@/sync/account/userProfile';
import {
  useAcceptedFriends,
  useFriendRequests,
  useFriendsLoaded,
  useRequestedFriends,
} from '@/sync/store/socialHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { openUser, UserCard } from './UserCard';

export function FriendsScreen() {
  const friends = useAcceptedFriends();
  const hasLoaded = useFriendsLoaded();
  const isWaiting = useIsSignedIn() && !hasLoaded;
  return (
    <ItemList testID="screen-friends">
      <Users title={t('friends.pendingRequests')} users={useFriendRequests()} />
      <Users title={t('friends.requestPending')} users={useRequestedFriends()} />
      {friends.length > 0 ? (
        <Users title={t('friends.myFriends')} users={friends} />
      ) : (
        <ItemGroup title={t('friends.myFriends')}>
          {isWaiting ? <CenteredNotice /> : <Text style={styles.none}>{t('friends.noFriendsYet')}</Text>}
        </ItemGroup>
      )}
    </ItemList>
  );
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

const styles = StyleSheet.create((theme) => ({
  none: { ...ui.type.body, padding: ui.space[6], textAlign: 'center', color: theme.colors.textSecondary },
}));
