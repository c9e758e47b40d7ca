import { useState } from 'react';
import { HandoffQrPanel } from '@/components/signIn/HandoffQrPanel';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { usePelluAction } from '@/hooks/usePelluAction';
import { useProfile } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { isTauri } from '@/utils/tauri';
import { changePassword, unlinkApple } from './accountFlows';

/** The sign-in methods of the account. The desktop app also offers to sign in a phone. */
export function LoginMethodsGroup() {
  const profile = useProfile();
  const { email, hasPassword, apple } = profile;
  const [isSettingPassword, runPassword] = usePelluAction(() => changePassword(profile));
  const [isUnlinkingApple, runApple] = usePelluAction(() => unlinkApple(profile));
  const [isHandingOff, setHandingOff] = useState(false);
  return (
    <>
      <ItemGroup title={t('settingsAccount.loginMethods')}>
        <Item
          title={t(hasPassword ? 'settingsAccount.changePassword' : 'settingsAccount.setEmailPassword')}
          subtitle={hasPassword ? (email ?? undefined) : t('settingsAccount.setEmailPasswordHint')}
          icon={<RowIcon name="key-outline" />}
          loading={isSettingPassword}
          onPress={runPassword}
          testID="settings-account-password"
        />
        {apple && (
          <Item
            title="Apple"
            subtitle={apple.email || t('settingsAccount.connected')}
            icon={<RowIcon name="logo-apple" />}
            showChevron={false}
            loading={isUnlinkingApple}
            onPress={runApple}
            testID="settings-account-apple"
          />
        )}
        {isTauri() && (
          <Item
            title={t('settingsAccount.signInPhone')}
            subtitle={t('settingsAccount.signInPhoneHint')}
            icon={<RowIcon name="phone-portrait-outline" />}
            onPress={() => setHandingOff(!isHandingOff)}
            testID="settings-account-handoff"
          />
        )}
      </ItemGroup>
      {isHandingOff && <HandoffQrPanel onDone={() => setHandingOff(false)} />}
    </>
  );
}
