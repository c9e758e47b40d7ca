/**
 * The account page: the user, their sign-in methods and their connected accounts. In local mode, it offers to
 * sign in.
 */
import { router } from 'expo-router';
import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/auth/AuthContext';
import { ZEN_TITLE } from '@/components/todos/zenTitle';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { Switch } from '@/components/ui/Switch';
import { PRODUCT_NAME } from '@/config/branding';
import { signInMethodOffered, usageDataShared } from '@/config/editionFeatures';
import { isCloudSyncEnabled } from '@/config/runtimeCapabilities';
import { isRouteHiddenOnStorefront } from '@/config/storefrontPolicy';
import { runAction, useAction } from '@/hooks/useAction';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { usePelluAction } from '@/hooks/usePelluAction';
import { useProfile, useSettingMutable } from '@/sync/store/settingsHooks';
import { useFriendRequests } from '@/sync/store/socialHooks';
import { hasCloudAccountPage, openCloudAccountPage } from '@/sync/topUp/cloudAccount';
import { t } from '@/text';
import { AccountProfileGroup } from './AccountProfileGroup';
import { endAccount } from './accountFlows';
import { ConnectedAccountsGroup } from './ConnectedAccountsGroup';
import { confirmLogout } from './confirmLogout';
import { LoginMethodsGroup } from './LoginMethodsGroup';

/** Most email addresses would be cut off at the default width of a detail. */
const WIDE_DETAIL = { maxWidth: '80%' } as const;
const INERT = { pointerEvents: 'none' } as const;

export function AccountSettingsScreen() {
  const signedIn = useIsSignedIn();
  return <ItemList testID="screen-settings-account">{signedIn ? <SignedIn /> : <LocalMode />}</ItemList>;
}

function SignedIn() {
  const { email, github } = useProfile();
  const address = email || github?.email;
  return (
    <>
      <ItemGroup title={t('settingsAccount.accountInformation')}>
        <Item
          title={t('settingsUi.email')}
          detail={address || t('settingsAccount.notAvailable')}
          detailStyle={WIDE_DETAIL}
          copy={!!address}
          showChevron={false}
        />
        {hasCloudAccountPage() && (
          <Item
            title={t('settingsUi.hostedCloud')}
            subtitle={t('settingsUi.cloudHint')}
            icon={<RowIcon name="open-outline" />}
            showChevron={false}
            onPress={() => void runAction(openCloudAccountPage)}
            testID="settings-account-cloud"
          />
        )}
      </ItemGroup>
      <LoginMethodsGroup />
      <AccountProfileGroup />
      <OwnPagesGroup />
      <ConnectedAccountsGroup />
      <PrivacyGroup />
      <DangerGroup />
    </>
  );
}

/** Account pages that are linked from nowhere else. */
function OwnPagesGroup() {
  const { length } = useFriendRequests();
  if (isRouteHiddenOnStorefront('/friends')) return null;
  return (
    <ItemGroup>
      <Item
        title={t('friends.title')}
        subtitle={t('friends.manageFriends')}
        icon={<RowIcon name="people-outline" />}
        badge={length > 0 ? String(length) : undefined}
        onPress={() => router.push('/friends')}
        testID="settings-account-friends"
      />
      <Item
        title={ZEN_TITLE}
        subtitle={t('i18nAuth.zenHint')}
        icon={<RowIcon name="checkmark-done-outline" />}
        onPress={() => router.push('/zen')}
        testID="settings-account-zen"
      />
    </ItemGroup>
  );
}

function PrivacyGroup() {
  const [optedOut, setOptedOut] = useSettingMutable('analyticsOptOut');
  if (!usageDataShared()) return null;
  return (
    <ItemGroup title={t('settingsAccount.privacy')} footer={t('settingsAccount.privacyDescription')}>
      <Item
        title={t('settingsAccount.analytics')}
        subtitle={t(optedOut ? 'settingsAccount.analyticsDisabled' : 'settingsAccount.analyticsEnabled')}
        rightElement={
          <Switch
            value={!optedOut}
            onValueChange={(isShared) => setOptedOut(!isShared)}
            testID="settings-account-analytics"
          />
        }
      />
    </ItemGroup>
  );
}

function DangerGroup() {
  const { logout } = useAuth();
  const { textDestructive } = useUnistyles().theme.colors;
  const leaving = useAction();
  const [isDeleting, runDelete] = usePelluAction(() => endAccount(logout));
  return (
    <ItemGroup title={t('settingsAccount.dangerZone')}>
      <Item
        title={t('settingsAccount.logout')}
        subtitle={t('settingsAccount.logoutSubtitle')}
        icon={<RowIcon name="log-out-outline" color={textDestructive} />}
        destructive
        showChevron={false}
        loading={leaving.busy}
        onPress={() => void leaving.run(() => confirmLogout(logout))}
        testID="settings-account-logout"
      />
      <Item
        title={t('settingsAccount.deleteAccount')}
        subtitle={t('settingsAccount.deleteAccountSubtitle')}
        icon={<RowIcon name="trash-outline" color={textDestructive} />}
        destructive
        showChevron={false}
        loading={isDeleting}
        onPress={runDelete}
        testID="settings-account-delete"
      />
    </ItemGroup>
  );
}

function LocalMode() {
  const product = PRODUCT_NAME;
  return (
    <>
      <ItemGroup title={t('settingsAccount.accountInformation')}>
        <Item title={t('settingsAccount.status')} detail={t('settingsUi.localMode')} />
        <Item title={t('settingsUi.access')} detail={t('settingsUi.localOnly')} />
      </ItemGroup>
      <ItemGroup
        footer={
          isCloudSyncEnabled() ? t('settingsUi.signInHint') : t('settingsUi.localAuthHint', { product })
        }
      >
        <Item
          title={t('settingsUi.signInProduct', { product })}
          subtitle={t(
            signInMethodOffered('wechat') ? 'settingsUi.loginMethods' : 'i18nAuth.regionGlobalMethodsHint',
          )}
          icon={<RowIcon name="log-in-outline" />}
          onPress={() => router.push('/login')}
          testID="settings-account-sign-in"
        />
      </ItemGroup>
      <PrivacyGroup />
      <View aria-disabled style={INERT} testID="settings-account-danger-inert">
        <ItemGroup title={t('settingsAccount.dangerZone')} footer={t('settingsUi.dangerSignIn')}>
          <Item
            title={t('settingsAccount.logout')}
            subtitle={t('settingsAccount.logoutSubtitle')}
            icon={<RowIcon name="log-out-outline" />}
            muted
          />
          <Item
            title={t('settingsAccount.deleteAccount')}
            subtitle={t('settingsAccount.deleteAccountSubtitle')}
            icon={<RowIcon name="trash-outline" />}
            muted
          />
        </ItemGroup>
      </View>
    </>
  );
}
