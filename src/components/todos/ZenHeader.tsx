import { router } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useNavBack } from '@/components/navigation/navActions';
import { ConnectionStatusLine } from '@/components/ui/header/ConnectionStatusLine';
import { Header } from '@/components/ui/header/Header';
import { ProductLogo } from '@/components/ui/header/ProductLogo';
import { shouldShowMachineConnectionStatus } from '@/components/ui/header/useMachineConnectionStatus';
import { hitArea } from '@/components/ui/hitArea';
import { IconButton } from '@/components/ui/IconButton';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { t } from '@/text';
import { semiBoldText } from '@/theme/typography';
import { ZEN_TITLE } from './zenTitle';

const BUTTON_SLOP = 15;

export function ZenHeader() {
  const { tint } = useUnistyles().theme.colors.header;
  const isWide = useIsTablet();
  const goBack = useNavBack('/settings/account');
  return (
    <Header
      headerTransparent
      headerShadowVisible={false}
      headerLeft={() =>
        // Phones have no sidebar that leads away from here.
        !isWide && (
          <PlainPressable
            accessibilityLabel={t('common.back')}
            hitSlop={BUTTON_SLOP}
            onPress={goBack}
            style={styles.logo}
            testID="nav-header-back"
          >
            <ProductLogo size={24} color={tint} />
          </PlainPressable>
        )
      }
      title={
        <View style={styles.titles}>
          <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
            {ZEN_TITLE}
          </Text>
          {!isWide && shouldShowMachineConnectionStatus() && (
            <ConnectionStatusLine testID="zen-header-connection-status" />
          )}
        </View>
      }
      headerRight={() => (
        <IconButton
          icon="add-outline"
          label={t('i18nAuth.newTask')}
          size={28}
          color={tint}
          hitSlop={BUTTON_SLOP}
          onPress={() => router.push('/zen/new')}
          testID="zen-add"
        />
      )}
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  logo: hitArea(BUTTON_SLOP),
  titles: { flexShrink: 1 },
  title: { fontSize: 17, lineHeight: 24, ...semiBoldText(), color: theme.colors.header.tint },
}));
