import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { KeyboardAvoidingView } from '@/components/ui/KeyboardAvoidingView';
import { SearchField } from '@/components/ui/SearchField';
import { useAction } from '@/hooks/useAction';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { Modal } from '@/modal';
import type { UserProfile } from '@/sync/account/userProfile';
import { searchUsersByUsername } from '@/sync/apiFriends';
import { useFriend } from '@/sync/store/socialHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { requestFriendship } from './requestFriendship';
import { UserSearchResult } from './UserCard';
import { useSearch } from './useSearch';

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
          {results.length > 0 ? (
            results.map((user, index) => (
              <View key={user.id} style={index > 0 && styles.divided}>
                <Result user={user} isProcessing={isBusy(user.id)} onAddFriend={() => add(user)} />
              </View>
            ))
          ) : isSearching ? (
            <CenteredNotice hint={t('friends.searching')} />
          ) : query.trim() ? (
            <CenteredNotice
              icon="search"
              title={t('friends.noUserFound')}
              hint={t('friends.checkUsername')}
              testID="friends-search-none"
            />
          ) : (
            <CenteredNotice
              icon="people-outline"
              title={t('friends.howToFind')}
              hint={t('friends.findInstructions')}
            />
          )}
        </ItemGroup>
      </ItemList>
    </KeyboardAvoidingView>
  );
}

/** What the search found grows old once a request is sent; the server's news of it reach the friends at once. */
function Result({ user, ...rest }: { user: UserProfile; isProcessing: boolean; onAddFriend: () => void }) {
  const { status } = useFriend(user.id) ?? user;
  return <UserSearchResult user={{ ...user, status }} {...rest} />;
}

function searchUsers(query: string): Promise<readonly UserProfile[]> {
  return searchUsersByUsername(query.trim());
}

async function findNobody(): Promise<readonly UserProfile[]> {
  return [];
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1 },
  field: { padding: ui.space[3] },
  divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.colors.divider },
}));
