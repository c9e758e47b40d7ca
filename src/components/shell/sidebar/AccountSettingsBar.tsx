/** Shows who is signed in, with links to the account, to the console of their organisation, and to the settings. */
import { router } from 'expo-router';
import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useAuth } from '@/auth/AuthContext';
import { settingsHref } from '@/components/navigation/settingsDestinations';
import { accountBarAvatarId, accountBarName } from '@/components/settings/account/accountBar';
import { Avatar } from '@/components/ui/avatar/Avatar';
import { IconButton } from '@/components/ui/IconButton';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { dragRegionProps } from '@/platform/desktopWindow';
import {
  fetchTenantRole,
  tenantConsoleAllowed,
  tenantConsoleLinkVisible,
  tenantConsoleUrl,
} from '@/sync/api/tenantConsole';
import { getAvatarUrl, getDisplayName } from '@/sync/settings/profile';
import { useProfile } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { useGoToPage } from './useSidebarPages';

/** "drawer" stands above the rest, "sidebar" below. */
export const AccountSettingsBar = memo(function AccountSettingsBar({
  placement = 'drawer',
  onNavigate,
}: {
  /**
   * Decides the height, the side of the border, the size of avatar and name, and how pages are
   * opened.
   */
  placement?: 'drawer' | 'sidebar';
  /**
   * Runs on each press of the account, the console or the settings, before the target opens.
   */
  onNavigate?: () => void;
}) {
  const { isLocalMode, credentials } = useAuth();
  const profile = useProfile();
  // False until the role is known, so the console button may appear later than the rest of the
  // bar.
  const hasConsole = useTenantConsole();
  const name = accountBarName({ displayName: getDisplayName(profile), email: profile.email, isLocalMode });

  const below = placement === 'sidebar';
  const goToPage = useGoToPage();
  // A sidebar stays beside the page, so a second press must not open the page again.
  const openPage = below ? goToPage : (href: string) => router.push(href);
  // Wraps an action into a press handler. `onNavigate` comes first, so the owner of the bar can
  // react before the page changes.
  const leaving = (go: () => void) => () => {
    onNavigate?.();
    go();
  };
  // The avatar and the name form one button. The settings button comes last, whether or not the
  // console button stands before it.
  return (
    <View style={[styles.bar, below ? styles.below : styles.above]} {...dragRegionProps('none')}>
      <PlainPressable
        accessibilityLabel={t('sidebar.accountOf', { name })}
        onPress={leaving(() => openPage(settingsHref('account')))}
        feedback="select"
        style={styles.account}
        testID="account-bar"
      >
        <Avatar
          id={accountBarAvatarId(profile.id, credentials?.userId)}
          size={below ? 30 : 36}
          imageUrl={getAvatarUrl(profile)}
          thumbhash={profile.avatar?.thumbhash}
        />
        <Text numberOfLines={1} style={[styles.name, below && styles.smallName]}>
          {name}
        </Text>
      </PlainPressable>
      {hasConsole && (
        <IconButton
          icon="people-outline"
          label={t('quota.tenantConsoleLink')}
          style={styles.action}
          // If no browser can be opened, nothing happens.
          onPress={leaving(() => void openExternalUrl(tenantConsoleUrl()).catch(() => {}))}
          testID="tenant-console"
        />
      )}
      <IconButton
        icon="settings-outline"
        label={t('tabs.settings')}
        style={styles.action}
        onPress={leaving(() => openPage('/settings'))}
        testID="open-settings"
      />
    </View>
  );
});

/** Whether the user manages an organisation that has a console. */
function useTenantConsole(): boolean {
  // The role is requested with the user's credentials. Until there is an answer it counts as null,
  // which is also its value for someone who is signed out.
  const { isLocalMode, credentials } = useAuth();
  const isAllowed = !isLocalMode && tenantConsoleAllowed();
  // In local mode, or where the console isn't allowed, this is null even if credentials exist, so
  // the key below is null and carries no user or token.
  const account = isAllowed ? credentials : null;
  // User and token together form the key, but data is kept by the user alone. When the token of
  // the same user changes, the old role bridges the loading. When another user signs in, the id
  // differs, and the role of the previous one must not carry over.
  const { data: role = null } = useKeyedLoad(account && [account.userId, account.token], fetchTenantRole, {
    // A renewed token loads the role again, and the link stays meanwhile.
    keepDataWithin: account?.userId,
  });
  // Gets the permission besides the role, so the answer doesn't rest on the loaded role alone.
  return tenantConsoleLinkVisible(role, isAllowed);
}

/**
 * The border lies on the side that faces the rest: at the bottom when the bar stands above, at the
 * top when it stands below. `flex: 1` gives the account the space that the buttons leave, and a
 * long name is cut to one line instead of pushing them out. `smallName` must follow `name` in the
 * style list to override its type size.
 */
const styles = StyleSheet.create((theme) => ({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    paddingHorizontal: ui.space[2],
    borderColor: theme.colors.divider,
  },
  above: { minHeight: 64, borderBottomWidth: StyleSheet.hairlineWidth },
  below: { minHeight: 58, borderTopWidth: StyleSheet.hairlineWidth },
  account: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[2],
    paddingVertical: 6,
    borderRadius: ui.radius.control,
  },
  name: { ...ui.type.heading, ...semiBoldText(), flex: 1, color: theme.colors.text },
  smallName: { ...ui.type.secondary, ...semiBoldText() },
  action: { width: ui.control.default, height: ui.control.default },
}));
