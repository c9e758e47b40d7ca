/** A user, as a row in a list and as a search result. */
import { router } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Avatar } from '@/components/ui/avatar/Avatar';
import { Button } from '@/components/ui/Button';
import { Item } from '@/components/ui/Item';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { getDisplayName, type RelationshipStatus, type UserProfile } from '@/sync/account/userProfile';
import { type TextKey, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

const CARD_AVATAR_SIZE = 40;
const RESULT_AVATAR_SIZE = 48;

/** The button's label for users who can't receive a request. */
const STATUS_LABELS: Partial<Record<RelationshipStatus, TextKey>> = {
  friend: 'friends.alreadyFriends',
  pending: 'friends.requestPending',
  requested: 'friends.requestSent',
};

export function openUser({ id }: UserProfile): void {
  router.push(`/user/${encodeURIComponent(id)}`);
}

export function UserCard({ user, onPress }: { user: UserProfile; onPress?: () => void }) {
  return (
    <Item
      title={getDisplayName(user)}
      subtitle={`@${user.username}`}
      subtitleLines={1}
      leftElement={<UserAvatar user={user} size={CARD_AVATAR_SIZE} />}
      leftElementSize={CARD_AVATAR_SIZE}
      onPress={onPress}
      testID={`user-${user.id}`}
    />
  );
}

/**
 * The button is placed beside the link to the user's page, since screen readers can't reach a button within
 * another one.
 */
export function UserSearchResult({
  user,
  onAddFriend,
  isProcessing = false,
}: {
  user: UserProfile;
  onAddFriend: () => void;
  isProcessing?: boolean;
}) {
  const statusLabel = STATUS_LABELS[user.status];
  const isDisabled = isProcessing || statusLabel !== undefined;
  return (
    <View style={styles.result} testID={`user-result-${user.id}`}>
      <PlainPressable feedback="fill" onPress={() => openUser(user)} style={styles.person}>
        <UserAvatar user={user} size={RESULT_AVATAR_SIZE} />
        <View style={styles.names}>
          <Text numberOfLines={1} style={styles.name}>
            {getDisplayName(user)}
          </Text>
          <Text numberOfLines={1} style={styles.username}>
            @{user.username}
          </Text>
        </View>
      </PlainPressable>
      <Button
        label={t(statusLabel ?? 'friends.addFriend')}
        size="compact"
        variant={isDisabled ? 'secondary' : 'primary'}
        disabled={isDisabled}
        loading={isProcessing}
        onPress={onAddFriend}
        focusVisibleRing
        style={styles.button}
      />
    </View>
  );
}

function UserAvatar({ user, size }: { user: UserProfile; size: number }) {
  const { id, avatar } = user;
  return <Avatar id={id} size={size} imageUrl={avatar?.url || avatar?.path} thumbhash={avatar?.thumbhash} />;
}

const styles = StyleSheet.create((theme) => ({
  result: { flexDirection: 'row', alignItems: 'center' },
  person: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    padding: ui.space[4],
    borderRadius: ui.radius.card,
  },
  names: { flex: 1, minWidth: 0 },
  name: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  username: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  button: { marginRight: ui.space[4] },
}));
