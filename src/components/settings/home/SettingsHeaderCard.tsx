/** The top of the settings home: the user or, if nobody is signed in, the product's name. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/auth/AuthContext';
import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { Avatar } from '@/components/ui/avatar/Avatar';
import { ProductLogo } from '@/components/ui/header/ProductLogo';
import { Icon } from '@/components/ui/icons/Icon';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { PRODUCT_NAME } from '@/config/branding';
import { getAvatarUrl, getBio, getDisplayName } from '@/sync/settings/profile';
import { useProfile } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { accountBarAvatarId } from '../account/accountBar';

const AVATAR_SIZE = 72;
/**
 * The width is an upper bound in practice: the style adds a maxWidth of 100%, so the box narrows
 * in a column of less than 300.
 */
const LOGOTYPE_SIZE = { width: 300, height: 120 };
const LOGO_SIZE = 56;

/**
 * The choice rests on signedIn alone, so ProfileCard has to cope with a profile whose name, email
 * or picture is still empty.
 */
export function SettingsHeaderCard({ signedIn }: { signedIn: boolean }) {
  return (
    <ContentColumn padded={false} style={styles.column}>
      {signedIn ? <ProfileCard /> : <Logotype />}
    </ContentColumn>
  );
}

/**
 * The whole card is one button that leads to the account page. Its label for screen readers is the
 * word for the account, not the user's name.
 */
function ProfileCard() {
  const { colors } = useUnistyles().theme;
  // The credentials may be absent even here, hence the optional access to the user's ID below.
  const { credentials } = useAuth();
  const profile = useProfile();
  // May be empty. It is turned into a boolean before rendering, because React Native fails on a
  // bare string, even an empty one, that stands in a View outside a Text.
  const bio = getBio(profile);
  // The name falls back with || rather than ??, so that an empty string is passed over as well.
  // With an empty display name and an email, the email is shown; with neither, the text for being
  // signed in.
  return (
    <PlainPressable
      accessibilityLabel={t('settings.account')}
      feedback="fill"
      onPress={() => navigateToSettings('account')}
      style={styles.card}
      testID="settings-profile"
    >
      <Avatar
        id={accountBarAvatarId(profile.id, credentials?.userId)}
        size={AVATAR_SIZE}
        imageUrl={getAvatarUrl(profile)}
        thumbhash={profile.avatar?.thumbhash}
      />
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.name}>
          {getDisplayName(profile) || profile.email || t('i18nSettings.signedIn')}
        </Text>
        {!!bio && (
          <Text numberOfLines={1} style={styles.bio}>
            {bio}
          </Text>
        )}
      </View>
      <Icon name="chevron-forward" size={24} color={colors.groupped.chevron} />
    </PlainPressable>
  );
}

function Logotype() {
  const { colors } = useUnistyles().theme;
  // Grouped into one accessible element, so that a screen reader announces the product's name once
  // as an image instead of visiting the logo and the text separately.
  return (
    <View accessible accessibilityRole="image" accessibilityLabel={PRODUCT_NAME} style={styles.logotype}>
      <ProductLogo size={LOGO_SIZE} color={colors.text} />
      <Text numberOfLines={1} style={styles.product}>
        {PRODUCT_NAME}
      </Text>
    </View>
  );
}

/**
 * The words take all the width between avatar and chevron, so a long name is cut off on its single
 * line rather than pushing the chevron out. In the logotype, maxWidth limits the fixed width
 * spread in before it, and flexShrink lets the product's name give way to the logo.
 */
const styles = StyleSheet.create((theme) => ({
  column: { paddingTop: ui.space[4], paddingHorizontal: ui.space[4] },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[4],
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.groupped.card,
  },
  words: { flex: 1 },
  name: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  bio: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  logotype: {
    ...LOGOTYPE_SIZE,
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[3],
    alignSelf: 'center',
  },
  product: { ...ui.type.display, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
}));
