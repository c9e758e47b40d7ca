/** The header of the sign-in pages, where the user can switch between Chinese and English and choose another server. */
import { router } from 'expo-router';
import { useWindowDimensions, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { buttonLabelType } from '@/components/ui/buttonLook';
import { ConnectionStatusLine } from '@/components/ui/header/ConnectionStatusLine';
import { DefaultBackButton, Header } from '@/components/ui/header/Header';
import { ProductLogo } from '@/components/ui/header/ProductLogo';
import { shouldShowMachineConnectionStatus } from '@/components/ui/header/useMachineConnectionStatus';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { privateDeployment } from '@/config/editionFeatures';
import { useServerUrl } from '@/hooks/useServerUrl';
import { parseUrl } from '@/sync/server/endpointPolicy';
import { getOfficialCloudRegion, type ServerRegion } from '@/sync/server/serverRegion';
import { useSettingMutable } from '@/sync/store/settingsHooks';
import { setCurrentLanguage, t, useLanguage } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** Greatest share of the window's width. A longer host name would push the product's name off a phone. */
const SERVER_BUTTON_MAX_SHARE = 0.36;

/** If `onBack` is given, the back button replaces the logo. */
export function HomeHeaderNotAuth({ onBack }: { onBack?: () => void }) {
  const { tint } = useUnistyles().theme.colors.header;
  const serverUrl = useServerUrl();
  const ownServer = getOfficialCloudRegion(serverUrl) === 'custom' ? parseUrl(serverUrl)?.host : undefined;
  const logo = (
    <View style={styles.logo}>
      <ProductLogo size={ui.space[6]} color={tint} />
    </View>
  );
  return (
    <Header
      // As a screen of its own, it may be shown beside the sidebar.
      fullWindow={!onBack}
      headerShadowVisible={false}
      headerStyle={styles.bar}
      headerLeft={() => (onBack ? <DefaultBackButton onPress={onBack} /> : logo)}
      title={
        <View style={styles.titles}>
          <Text numberOfLines={1} style={styles.title}>
            {t('sidebar.sessionsTitle')}
          </Text>
          {ownServer ? (
            <Text numberOfLines={1} style={styles.subtitle}>
              {ownServer}
            </Text>
          ) : (
            shouldShowMachineConnectionStatus() && <ConnectionStatusLine />
          )}
        </View>
      }
      headerRight={() => <HeaderButtons serverUrl={serverUrl} />}
    />
  );
}

function HeaderButtons({ serverUrl }: { serverUrl: string }) {
  const isChinese = useLanguage().startsWith('zh');
  const { colors } = useUnistyles().theme;
  const [, setPreferredLanguage] = useSettingMutable('preferredLanguage');
  const { width } = useWindowDimensions();
  const server = serverLabel(getOfficialCloudRegion(serverUrl), parseUrl(serverUrl)?.hostname);

  const switchLanguage = () => {
    const language = isChinese ? 'en' : 'zh-Hans';
    setPreferredLanguage(language);
    setCurrentLanguage(language);
  };

  return (
    <View style={styles.buttons}>
      <Button
        // Each language is named in itself, for users who can't read the current one.
        label={isChinese ? 'EN' : '中文'}
        variant="ghost"
        size="compact"
        onPress={switchLanguage}
        testID="header-language-switch"
      />
      <Button
        accessibilityLabel={server}
        leading={<Icon name="globe-outline" size={16} color={colors.text} />}
        // A text label would wrap.
        trailing={
          <Text numberOfLines={1} style={styles.serverLabel}>
            {server}
          </Text>
        }
        variant="secondary"
        size="compact"
        onPress={() => router.push('/server')}
        style={{ maxWidth: width * SERVER_BUTTON_MAX_SHARE }}
        testID="header-server-config-button"
      />
    </View>
  );
}

function serverLabel(region: ServerRegion, hostname: string | undefined): string {
  if (privateDeployment()) return hostname || t('server.serverConfiguration');
  if (region === 'custom') return hostname || t('server.regionCustom');
  return t(region === 'global' ? 'server.regionGlobalBadge' : 'server.regionCnBadge');
}

const styles = StyleSheet.create((theme) => ({
  bar: { backgroundColor: theme.colors.groupped.background },
  logo: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
  },
  titles: { flexShrink: 1 },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.header.tint },
  subtitle: { ...ui.type.caption, color: theme.colors.textSecondary },
  buttons: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  serverLabel: { ...buttonLabelType('compact'), ...semiBoldText(), flexShrink: 1 },
}));
