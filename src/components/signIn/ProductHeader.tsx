import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ConnectionStatusLine } from '@/components/ui/header/ConnectionStatusLine';
import { Header, type HeaderProps } from '@/components/ui/header/Header';
import { ProductLogo } from '@/components/ui/header/ProductLogo';
import { shouldShowMachineConnectionStatus } from '@/components/ui/header/useMachineConnectionStatus';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** The product's logo and name above a subtitle. Without a subtitle, it shows the status of this device's host. */
export function ProductHeader({
  subtitle,
  headerLeft,
  ...frame
}: Pick<
  HeaderProps,
  'subtitle' | 'headerLeft' | 'headerRight' | 'headerStyle' | 'safeAreaEnabled' | 'fullWindow'
>) {
  const { tint } = useUnistyles().theme.colors.header;
  const logo = (
    <View style={styles.logo}>
      <ProductLogo size={ui.space[6]} color={tint} />
    </View>
  );
  const title = (
    <View style={styles.titles}>
      <Text numberOfLines={1} style={styles.title}>
        {t('sidebar.sessionsTitle')}
      </Text>
      {subtitle ? (
        <Text numberOfLines={1} style={styles.subtitle}>
          {subtitle}
        </Text>
      ) : (
        shouldShowMachineConnectionStatus() && <ConnectionStatusLine />
      )}
    </View>
  );
  return (
    <Header
      {...frame}
      headerTransparent
      headerShadowVisible={false}
      headerLeft={headerLeft ?? (() => logo)}
      title={title}
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  logo: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
  },
  titles: { flexShrink: 1 },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.header.tint },
  subtitle: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
