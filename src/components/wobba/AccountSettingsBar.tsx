/** Who is signed in, leading to the account; in local mode, the way to sign in. Today there is no settings button. */

import { router } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/auth/AuthContext';
import { navigateToSettings } from '@/components/settings/navigateToSettings';
import { Avatar } from '@/components/ui/avatar/Avatar';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { getAvatarUrl, getDisplayName } from '@/sync/settings/profile';
import { useProfile } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/**
 * The account part is always there and opens the account settings, signed in or not. Without a
 * sign-in, a button to the login page stands beside it and the chevron is left out.
 */
export function AccountSettingsBar({
  placement,
  onNavigate,
}: {
  placement: 'drawer' | 'sidebar';
  /**
   * Called before either navigation, for example to close what holds the bar.
   */
  onNavigate?: () => void;
}) {
  const { colors } = useUnistyles().theme;
  const { isAuthenticated, isLocalMode, credentials } = useAuth();
  const profile = useProfile();
  const inDrawer = placement === 'drawer';
  // `||` and not `??`, because a name of only spaces is trimmed to an empty string and must fall
  // through as well. A blank name with a filled email shows the email; if both are blank, the
  // label for local mode or for an account shows, so the name in the accessibility label isn't
  // blank either.
  const name =
    getDisplayName(profile)?.trim() ||
    profile.email?.trim() ||
    t(isLocalMode ? 'i18nFinal.localMode' : 'i18nFinal.account');

  // Builds a press handler: nothing runs during rendering. On a press, `onNavigate` comes first
  // and the navigation second.
  const leaving = (go: () => void) => () => {
    onNavigate?.();
    go();
  };
  // The avatar's id falls back from the profile to the credentials and then to a fixed word, so it
  // is never empty, even before a profile has loaded.
  return (
    <View style={[styles.bar, inDrawer ? styles.drawer : styles.sidebar]}>
      <PlainPressable
        accessibilityLabel={t('settings.accountOf', { name })}
        onPress={leaving(() => navigateToSettings('account'))}
        feedback="tint"
        style={styles.account}
        testID="account-bar"
      >
        <Avatar
          id={profile.id || credentials?.userId || 'local-user'}
          size={inDrawer ? 36 : 30}
          imageUrl={getAvatarUrl(profile)}
          thumbhash={profile.avatar?.thumbhash}
        />
        <Text numberOfLines={1} style={[styles.name, inDrawer ? ui.type.heading : ui.type.bodySmall]}>
          {name}
        </Text>
        {isAuthenticated && <Icon name="chevron-forward" size={16} color={colors.textSecondary} />}
      </PlainPressable>
      {!isAuthenticated && (
        <Button
          label={t('i18nAuth.signIn')}
          size="compact"
          onPress={leaving(() => router.push('/login'))}
          testID="sign-in"
        />
      )}
    </View>
  );
}

/**
 * The drawer has its dividing line below the bar and the sidebar above it. `bar` sets only the
 * colour, so without one of the two there is no line.
 */
const styles = StyleSheet.create((theme) => ({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[2],
    borderColor: theme.colors.divider,
  },
  drawer: { minHeight: 64, borderBottomWidth: StyleSheet.hairlineWidth },
  sidebar: { minHeight: 58, borderTopWidth: StyleSheet.hairlineWidth },
  account: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[2],
    paddingVertical: 6,
    borderRadius: ui.radius.control,
  },
  name: { ...semiBoldText(), flex: 1, color: theme.colors.text },
}));
