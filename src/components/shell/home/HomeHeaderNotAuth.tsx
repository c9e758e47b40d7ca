/** The top of the sign-in pages, with the switch between Chinese and English and the way to another server. */
import { router } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { privateDeployment } from '@/config/editionFeatures';
import { useServerUrl } from '@/hooks/useServerUrl';
import { getOfficialCloudRegion, type ServerRegion } from '@/sync/server/serverRegion';
import { useSettingMutable } from '@/sync/store/settingsHooks';
import { setCurrentLanguage, t, useLanguage } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { DefaultBackButton } from '../header/Header';
import { ProductHeader } from './ProductHeader';

/** With `onBack`, the way back takes the logo's place. */
export function HomeHeaderNotAuth({ onBack }: { onBack?: () => void }) {
  const isChinese = useLanguage().startsWith('zh');
  const { colors } = useUnistyles().theme;
  const [, setPreferredLanguage] = useSettingMutable('preferredLanguage');
  const serverUrl = useServerUrl();
  const region = getOfficialCloudRegion(serverUrl);
  const address = addressOf(serverUrl);

  const switchLanguage = () => {
    const language = isChinese ? 'en' : 'zh-Hans';
    setPreferredLanguage(language);
    setCurrentLanguage(language);
  };

  const buttons = (
    <View style={styles.buttons}>
      <Button
        // Each in its own language, for those who can't read the one in force.
        label={isChinese ? 'EN' : '中文'}
        variant="ghost"
        size="compact"
        onPress={switchLanguage}
        testID="header-language-switch"
      />
      <Button
        label={serverLabel(region, address?.hostname)}
        leading={<Icon name="globe-outline" size={16} color={colors.text} />}
        variant="secondary"
        size="compact"
        onPress={() => router.push('/server')}
        testID="header-server-config-button"
      />
    </View>
  );
  return (
    <ProductHeader
      // As a screen of its own it may lie beside the sidebar.
      fullWindow={!onBack}
      subtitle={region === 'custom' ? address?.host : undefined}
      headerLeft={onBack && (() => <DefaultBackButton onPress={onBack} />)}
      headerRight={() => buttons}
    />
  );
}

function serverLabel(region: ServerRegion, hostname: string | undefined): string {
  if (privateDeployment()) return hostname || t('server.serverConfiguration');
  if (region === 'custom') return hostname || t('server.regionCustom');
  return t(region === 'global' ? 'server.regionGlobalBadge' : 'server.regionCnBadge');
}

function addressOf(url: string): URL | null {
  try {
    return new URL(url);
  } catch {
    // A page that its own server serves has no address to name.
    return null;
  }
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
});
