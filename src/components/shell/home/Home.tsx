/** The first screen: the sign-in, or the user's machines. */
import { router } from 'expo-router';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { useAuth } from '@/auth/AuthContext';
import { Login } from '@/auth/account/LoginScreens';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { Text } from '@/components/ui/Text';
import { dragRegionProps } from '@/platform/desktopWindow';
import { useAllMachines } from '@/sync/store/machineHooks';
import { useIsDataReady, useSocketStatus } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { isFramelessTopBar } from '../windowChrome/hostWindow';
import { MachineRow } from './MachineRow';

export function Home() {
  return useAuth().hasAppAccess ? <Machines /> : <Login />;
}

function Machines() {
  const { isAuthenticated, logout } = useAuth();
  const { top, bottom } = useSafeAreaInsets();
  const machines = useAllMachines();
  const ready = useIsDataReady();
  const { status } = useSocketStatus();
  const isTitleBar = isFramelessTopBar();
  return (
    <ScrollView
      style={styles.page}
      contentContainerStyle={[
        styles.content,
        { paddingTop: top + ui.space[isTitleBar ? 10 : 6], paddingBottom: bottom + ui.space[6] },
      ]}
    >
      <View style={styles.header} {...(isTitleBar && dragRegionProps())}>
        <View style={styles.heading}>
          <Text style={styles.title} accessibilityRole="header">
            {t('settings.machines')}
          </Text>
          {isAuthenticated && <Text style={styles.connection}>{t(`status.${status}`)}</Text>}
        </View>
        {isAuthenticated ? (
          <Button
            label={t('common.logout')}
            variant="secondary"
            size="compact"
            action={logout}
            testID="logout"
          />
        ) : (
          <Button
            label={t('i18nAuth.signIn')}
            size="compact"
            onPress={() => router.push('/login')}
            testID="sign-in"
          />
        )}
      </View>
      {ready ? (
        <View style={styles.list}>
          {machines.map((machine) => (
            <MachineRow key={machine.id} machine={machine} />
          ))}
        </View>
      ) : (
        <ActivityIndicator />
      )}
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  content: {
    width: '100%',
    maxWidth: ui.content.reading,
    alignSelf: 'center',
    paddingHorizontal: ui.space[4],
    gap: ui.space[5],
  },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: ui.space[3] },
  heading: { flexShrink: 1 },
  title: { ...ui.type.display, ...semiBoldText(), color: theme.colors.text },
  connection: { ...ui.type.secondary, color: theme.colors.textSecondary },
  list: { gap: ui.space[3] },
}));
