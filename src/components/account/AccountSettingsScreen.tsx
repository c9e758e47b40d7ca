/** Today it shows who is signed in, lets another device into the account, and signs out; nothing else is managed here. */
import { router, useFocusEffect } from 'expo-router';
import { useState } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/auth/AuthContext';
import { useScanToAddDevice } from '@/components/machines/scan/useScanToAddDevice';
import { HandoffQrPanel } from '@/components/signIn/HandoffQrPanel';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Modal } from '@/modal';
import { canScanCodes } from '@/platform/codeCamera';
import { useProfile } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { isTauri } from '@/utils/tauri';

/** An address is longer than most details, and its row's title short. */
const WIDE_DETAIL = { maxWidth: '80%' } as const;

export function AccountSettingsScreen() {
  const { isAuthenticated, hasAppAccess } = useAuth();
  // After a sign-out, a page is loaded again at this address; the sign-in stands at the home.
  useFocusEffect(() => {
    if (!hasAppAccess) router.dismissTo('/');
  });
  return (
    <ItemList testID="screen-settings-account">
      {isAuthenticated ? (
        <SignedIn />
      ) : (
        <ItemGroup>
          <Item
            title={t('i18nAuth.signUpTitle')}
            icon={<RowIcon name="log-in-outline" />}
            onPress={() => router.push('/login')}
          />
        </ItemGroup>
      )}
    </ItemList>
  );
}

function SignedIn() {
  const { logout } = useAuth();
  const { email } = useProfile();
  const scan = useScanToAddDevice();
  const [handingOff, setHandingOff] = useState(false);

  const confirmLogout = async () => {
    const title = t('common.logout');
    const options = { confirmText: title, destructive: true };
    if (!(await Modal.confirm(title, t('settingsAccount.logoutConfirm'), options))) return;
    await logout().catch((failure) => Modal.alert(t('common.error'), failureText(failure)));
  };

  return (
    <>
      <ItemGroup title={t('settingsAccount.accountInformation')}>
        <Item
          title={t('i18nAuth.email')}
          detail={email || t('settingsAccount.notAvailable')}
          detailStyle={WIDE_DETAIL}
          copy={!!email}
          showChevron={false}
        />
      </ItemGroup>
      {(isTauri() || canScanCodes()) && (
        <ItemGroup title={t('settingsAccount.loginMethods')}>
          {isTauri() ? (
            <Item
              title={t('settingsAccount.signInPhone')}
              subtitle={t('settingsAccount.signInPhoneHint')}
              icon={<RowIcon name="phone-portrait-outline" />}
              onPress={() => setHandingOff(!handingOff)}
              testID="settings-account-handoff"
            />
          ) : (
            <Item
              title={t('settingsAccount.signInComputer')}
              subtitle={t('settingsAccount.signInComputerHint')}
              icon={<RowIcon name="camera-outline" />}
              onPress={scan.open}
              testID="settings-scan-to-add"
            />
          )}
        </ItemGroup>
      )}
      {handingOff && <HandoffQrPanel onDone={() => setHandingOff(false)} />}
      {scan.scanner}
      <ItemGroup>
        <Item
          title={t('settingsAccount.logout')}
          subtitle={t('settingsAccount.logoutSubtitle')}
          icon={<RowIcon name="log-out-outline" destructive />}
          destructive
          showChevron={false}
          onPress={confirmLogout}
          testID="settings-account-logout"
        />
      </ItemGroup>
    </>
  );
}

function RowIcon({ name, destructive = false }: { name: IconName; destructive?: boolean }) {
  const { colors } = useUnistyles().theme;
  return <Icon name={name} size={22} color={destructive ? colors.textDestructive : colors.textSecondary} />;
}
