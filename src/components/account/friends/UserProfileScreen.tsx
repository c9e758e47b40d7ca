/** The page of another user, with the actions for their friendship. */
import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { SignInNotice } from '@/components/machines/SignInNotice';
import { Avatar } from '@/components/ui/avatar/Avatar';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Icon } from '@/components/ui/icons/Icon';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { Text } from '@/components/ui/Text';
import { runAction } from '@/hooks/useAction';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { usePelluAction } from '@/hooks/usePelluAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { Modal } from '@/modal';
import { getDisplayName, isFriend, type UserProfile } from '@/sync/account/userProfile';
import { getUserProfile, removeFriend } from '@/sync/api/apiFriends';
import { storage } from '@/sync/store/storage';
import { sync } from '@/sync/sync';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { requestFriendship } from './requestFriendship';

const AVATAR_SIZE = 90;
/** Long usernames would be cut off at the default width of a detail. */
const WIDE_DETAIL = { maxWidth: '75%' } as const;

export function UserProfileScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const isSignedIn = useIsSignedIn();
  const page = useKeyedLoad(isSignedIn ? id : null, getUserProfile);
  const { data: user, error, reload, update } = page;
  // The other user may answer while the page is open, and its buttons would then be outdated.
  useEffect(
    () =>
      storage.subscribe((state, before) => {
        if (state.friends.get(id)?.status !== before.friends.get(id)?.status) void reload();
      }),
    [id, reload],
  );

  if (user) return <Profile user={user} onChange={(changed) => update(() => changed)} />;
  return (
    <View style={styles.page}>
      {!isSignedIn ? (
        <SignInNotice />
      ) : user === null ? (
        <CenteredNotice icon={null} title={t('errors.userNotFound')} testID="user-not-found" />
      ) : error ? (
        <LoadErrorState error={error} humanMessage={t('errors.failedToLoadProfile')} onRetry={reload} />
      ) : (
        <CenteredNotice />
      )}
    </View>
  );
}

function Profile({ user, onChange }: { user: UserProfile; onChange: (user: UserProfile) => void }) {
  const { id, avatar, username, bio, status } = user;
  return (
    <ItemList testID="screen-user">
      <ItemGroup>
        <View style={styles.card}>
          <Avatar id={id} size={AVATAR_SIZE} imageUrl={avatar?.url} thumbhash={avatar?.thumbhash} />
          <View style={styles.names}>
            <Text accessibilityRole="header" style={styles.name}>
              {getDisplayName(user)}
            </Text>
            <Text style={styles.username}>@{username}</Text>
          </View>
          {!!bio && (
            <View style={styles.bio}>
              <Text style={styles.bioText}>{bio}</Text>
            </View>
          )}
          {isFriend(status) && <FriendBadge />}
        </View>
      </ItemGroup>
      <FriendshipActions user={user} onChange={onChange} />
      <ItemGroup>
        <Item
          title={t('settings.github')}
          detail={`@${username}`}
          detailStyle={WIDE_DETAIL}
          icon={<RowIcon name="logo-github" />}
          onPress={() =>
            void runAction(() => openExternalUrl(`https://github.com/${encodeURIComponent(username)}`))
          }
          testID="user-github"
        />
      </ItemGroup>
    </ItemList>
  );
}

function FriendBadge() {
  const { connected } = useUnistyles().theme.colors.status;
  return (
    <View style={styles.badge}>
      <Icon name="checkmark-circle" size={16} color={connected} />
      <Text style={styles.badgeText}>{t('friends.alreadyFriends')}</Text>
    </View>
  );
}

function FriendshipActions({ user, onChange }: { user: UserProfile; onChange: (user: UserProfile) => void }) {
  const { status, warningCritical, text } = useUnistyles().theme.colors;
  const [isAdding, add] = usePelluAction(async () => {
    const changed = await requestFriendship(user.id);
    if (changed) onChange(changed);
  });
  const [isRemoving, remove] = usePelluAction(async () => {
    if (!(await confirmRemoval(user))) return;
    const changed = await removeFriend(user.id);
    if (!changed) return;
    onChange(changed);
    sync.friendsSync.invalidate();
  });
  const adding = { showChevron: false, loading: isAdding, onPress: add, testID: 'user-add' };
  const removing = { showChevron: false, loading: isRemoving, onPress: remove, testID: 'user-remove' };

  switch (user.status) {
    case 'friend':
      return (
        <ItemGroup>
          <Item
            title={t('friends.removeFriend')}
            icon={<RowIcon name="person-remove-outline" color={status.error} />}
            {...removing}
          />
        </ItemGroup>
      );
    case 'pending':
      return (
        <ItemGroup>
          <Item
            title={t('friends.acceptRequest')}
            icon={<RowIcon name="checkmark-circle-outline" color={status.connected} />}
            {...adding}
          />
          <Item
            title={t('friends.denyRequest')}
            icon={<RowIcon name="close-circle-outline" color={status.error} />}
            {...removing}
          />
        </ItemGroup>
      );
    case 'requested':
      return (
        <ItemGroup>
          <Item
            title={t('friends.cancelRequest')}
            icon={<RowIcon name="close-outline" color={warningCritical} />}
            {...removing}
          />
        </ItemGroup>
      );
    case 'none':
    case 'rejected':
      return (
        <ItemGroup>
          <Item
            title={t('friends.requestFriendship')}
            icon={<RowIcon name="person-add-outline" color={text} />}
            {...adding}
          />
        </ItemGroup>
      );
  }
}

/** Declining a request needs no confirmation. */
async function confirmRemoval(user: UserProfile): Promise<boolean> {
  const name = getDisplayName(user);
  if (user.status === 'friend') {
    return Modal.confirm(t('friends.removeFriend'), t('friends.removeFriendConfirm', { name }), {
      confirmText: t('friends.remove'),
      destructive: true,
    });
  }
  if (user.status === 'requested') {
    return Modal.confirm(t('friends.cancelRequest'), t('friends.cancelRequestConfirm', { name }), {
      confirmText: t('common.yes'),
    });
  }
  return true;
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  card: { alignItems: 'center', gap: ui.space[3], padding: ui.space[6] },
  names: { maxWidth: '100%' },
  name: { ...ui.type.title, ...semiBoldText(), textAlign: 'center', color: theme.colors.text },
  username: { ...ui.type.body, textAlign: 'center', color: theme.colors.textSecondary },
  bio: { width: '100%', maxWidth: ui.content.dialog },
  bioText: { ...ui.type.body, textAlign: 'center', color: theme.colors.text },
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    paddingVertical: ui.space[1],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHigh,
  },
  badgeText: { ...ui.type.label, ...semiBoldText(), color: theme.colors.ink.status.connected },
}));
