import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { Header, type HeaderProps } from '../header/Header';
import { ConnectionStatusLine } from './ConnectionStatusLine';
import { shouldShowMachineConnectionStatus } from './useMachineConnectionStatus';

/** A rounded square with two eyes. */
const LOGO =
  'M8 1h8a7 7 0 0 1 7 7v8a7 7 0 0 1-7 7H8a7 7 0 0 1-7-7V8a7 7 0 0 1 7-7z' +
  'M7.5 9.5v3a1.5 1.5 0 0 0 3 0v-3a1.5 1.5 0 0 0-3 0zM13.5 9.5v3a1.5 1.5 0 0 0 3 0v-3a1.5 1.5 0 0 0-3 0z';

/** The product's logo and name, above a subtitle or else the state of this device's host. */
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
      <Svg width={24} height={24} viewBox="0 0 24 24" aria-hidden>
        <Path d={LOGO} fill={tint} fillRule="evenodd" />
      </Svg>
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
