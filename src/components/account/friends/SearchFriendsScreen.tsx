import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { SignInNotice } from '@/components/machines/SignInNotice';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { KeyboardAvoidingView } from '@/components/ui/KeyboardAvoidingView';
import { SearchField } from '@/components/ui/SearchField';
import { useAction } from '@/hooks/useAction';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { Modal } from '@/modal';
import type { RelationshipStatus, UserProfile } from '@/sync/account/userProfile';
import { searchUsersByUsername } from '@/sync/api/apiFriends';
import { useFriend } from '@/sync/store/socialHooks';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { requestFriendship } from './requestFriendship';
import { UserSearchResult } from './UserCard';
import { useSearch } from './useSearch';

/** A user, with the status that the store had for them at the time of the search. */
type Found = { user: UserProfile; storedStatus: RelationshipStatus | undefined };

export function SearchFriendsScreen() {
  const isSignedIn = useIsSignedIn();
  const [query, setQuery] = useState('');
  const { results, isSearching } = useSearch(query, isSignedIn ? searchUsers : findNobody);
  const { run, busy, isBusy } = useAction();

  const add = ({ id }: UserProfile) => {
    if (!isSignedIn) return;
    void run(() => requestFriendship(id), {
      row: id,
      onFailure: () => Modal.alert(t('errors.failedToSendRequest')),
    });
  };
  return (
    <KeyboardAvoidingView behavior="height" style={styles.page}>
      <ItemList keyboardShouldPersistTaps="handled" testID="screen-friends-search">
        <ItemGroup title={t('friends.searchInstructions')}>
          <View style={styles.field}>
            <SearchField
              value={query}
              onChangeText={setQuery}
              found={isSearching ? undefined : results.length}
              placeholder={t('friends.searchPlaceholder')}
              loading={isSearching}
              editable={!busy}
              autoFocus
              autoCapitalize="none"
              autoCorrect={false}
              returnKeyType="search"
              testID="friends-search-input"
            />
          </View>
        </ItemGroup>
        <ItemGroup>
          {!isSignedIn ? (
            <SignInNotice />
          ) : results.length > 0 ? (
            results.map((found, index) => (
              <View key={found.user.id} style={index > 0 && styles.divided}>
                <Result
                  found={found}
                  isProcessing={isBusy(found.user.id)}
                  onAddFriend={() => add(found.user)}
                />
              </View>
            ))
          ) : isSearching ? (
            <CenteredNotice hint={t('friends.searching')} />
          ) : query.trim() ? (
            <CenteredNotice
              icon={null}
              title={t('friends.noUserFound')}
              hint={t('friends.checkUsername')}
              testID="friends-search-none"
            />
          ) : (
            <CenteredNotice icon={null} title={t('friends.howToFind')} hint={t('friends.findInstructions')} />
          )}
        </ItemGroup>
      </ItemList>
    </KeyboardAvoidingView>
  );
}

/** If the store's status has changed since the search, it is the newer one. */
function Result({
  found: { user, storedStatus },
  ...rest
}: {
  found: Found;
  isProcessing: boolean;
  onAddFriend: () => void;
}) {
  const current = useFriend(user.id)?.status;
  const status = current === storedStatus ? user.status : (current ?? 'none');
  return <UserSearchResult user={{ ...user, status }} {...rest} />;
}

async function searchUsers(query: string): Promise<readonly Found[]> {
  const users = await searchUsersByUsername(query.trim());
  const { friends } = storage.getState();
  return users.map((user) => ({ user, storedStatus: friends.get(user.id)?.status }));
}

async function findNobody(): Promise<readonly Found[]> {
  return [];
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1 },
  field: { padding: ui.space[3] },
  divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.colors.divider },
}));
