/** The top of the settings sidebar: the user, with a link to the account page, and their balance. */
import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/auth/AuthContext';
import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { Avatar } from '@/components/ui/avatar/Avatar';
import { hoverFill } from '@/components/ui/hoverFill';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { getAvatarUrl, getBio, getDisplayName } from '@/sync/settings/profile';
import { useProfile } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { SIDEBAR_ROW_INSET, SIDEBAR_ROW_PADDING } from '../sidebar/sidebarRowStyle';
import { accountBarAvatarId } from './accountBar';
import { settingsProfileCardModel } from './profileCardModel';
import { SettingsQuotaCard } from './SettingsQuotaCard';
import { useSettingsQuotaCardProps } from './useSettingsQuotaCardProps';

export const SettingsSidebarAccountCards = memo(function SettingsSidebarAccountCards({
  accountSelected,
}: {
  accountSelected: boolean;
}) {
  const { colors } = useUnistyles().theme;
  const profile = useProfile();
  const { credentials } = useAuth();
  const quota = useSettingsQuotaCardProps();
  const { title, subtitle } = settingsProfileCardModel({
    signedIn: quota.signedIn,
    displayName: getDisplayName(profile),
    email: profile.email,
    bio: getBio(profile),
  });

  return (
    <View style={styles.cards} testID="settings-sidebar-account-cards">
      <PlainPressable
        accessibilityLabel={t('settings.account')}
        aria-current={accountSelected ? 'page' : undefined}
        onPress={() => navigateToSettings('account', { replace: true })}
        pressedStyle={styles.active}
        style={[styles.profile, accountSelected && styles.active]}
        testID="settings-profile-card"
      >
        <Avatar
          id={accountBarAvatarId(profile.id, credentials?.userId)}
          size={36}
          imageUrl={getAvatarUrl(profile)}
          thumbhash={profile.avatar?.thumbhash}
        />
        <View style={styles.words}>
          <Text numberOfLines={1} style={styles.title}>
            {title}
          </Text>
          {!!subtitle && (
            <Text numberOfLines={1} style={styles.subtitle}>
              {subtitle}
            </Text>
          )}
        </View>
        <Icon name="chevron-forward" size={14} color={colors.textSecondary} />
      </PlainPressable>
      <SettingsQuotaCard {...quota} compact />
    </View>
  );
});

const styles = StyleSheet.create((theme) => ({
  cards: { gap: ui.space[2] },
  profile: {
    // Inside the card, since the list's upper edge would clip it.
    outlineOffset: -2,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    marginHorizontal: SIDEBAR_ROW_INSET,
    paddingHorizontal: SIDEBAR_ROW_PADDING,
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.sidebar.card,
    ...hoverFill(theme.colors.sidebar.rowSelected),
  },
  active: { backgroundColor: theme.colors.sidebar.rowSelected },
  words: { flex: 1, minWidth: 0 },
  title: { ...ui.type.bodySmall, ...semiBoldText(), color: theme.colors.text },
  subtitle: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
