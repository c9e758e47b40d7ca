import { useUnistyles } from 'react-native-unistyles';
import { connectWechatWithSdk } from '@/auth/account/wechatSignIn';
import { Avatar } from '@/components/ui/avatar/Avatar';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { useAction } from '@/hooks/useAction';
import { usePelluAction } from '@/hooks/usePelluAction';
import { disconnectService, getWechatOAuthParams } from '@/sync/api/apiServices';
import { useProfile } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { changeProfile, confirmDisconnect, unlinkWechat } from './accountFlows';
import { useWechatBinding } from './useWechatBinding';

const WECHAT_GREEN = '#07C160';
const VENDOR_MARK_SIZE = 29;

const VENDOR_NAMES: ReadonlyMap<string, string> = new Map([
  ['anthropic', 'Anthropic'],
  ['gemini', 'Google Gemini'],
  ['openai', 'OpenAI'],
]);

/** WeChat, and the connected accounts of AI vendors. */
export function ConnectedAccountsGroup() {
  const profile = useProfile();
  const wechat = useWechatBinding(!!profile.wechat);
  const { run, isBusy } = useAction({ parallelRows: true });
  const vendors = profile.connectedServices.flatMap((id) => {
    const name = VENDOR_NAMES.get(id);
    return name ? [{ id, name }] : [];
  });
  if (!wechat.show && vendors.length === 0) return null;

  const disconnect = async (id: string, service: string) => {
    if (!(await confirmDisconnect(service))) return;
    await run(() => changeProfile(() => disconnectService(id)), {
      row: id,
      failureMessage: t('errors.disconnectServiceFailed', { service }),
    });
  };
  return (
    <ItemGroup title={t('settings.connectedAccounts')}>
      {wechat.show && <WechatItem method={wechat.method} />}
      {vendors.map(({ id, name }) => (
        <Item
          key={id}
          title={name}
          subtitle={t('settingsAccount.tapToDisconnect')}
          detail={t('settingsAccount.statusActive')}
          icon={<Avatar id={id} size={VENDOR_MARK_SIZE} />}
          showChevron={false}
          loading={isBusy(id)}
          disabled={isBusy(id)}
          onPress={() => void disconnect(id, name)}
          testID={`settings-account-service-${id}`}
        />
      ))}
    </ItemGroup>
  );
}

function WechatItem({ method }: { method: 'sdk' | 'browser' }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const profile = useProfile();
  const linked = profile.wechat;
  const [isUnlinking, unlink] = usePelluAction(() => unlinkWechat(profile));
  const [isLinking, link] = usePelluAction(() => linkWechat(method));
  return (
    <Item
      title={t('settings.wechat')}
      subtitle={linked?.nickname ?? t('settings.connectWechatAccount')}
      icon={<RowIcon name="chatbubble-ellipses" color={linked ? WECHAT_GREEN : textSecondary} />}
      showChevron={false}
      loading={isUnlinking || isLinking}
      onPress={linked ? unlink : link}
      testID="settings-account-wechat"
    />
  );
}

async function linkWechat(method: 'sdk' | 'browser'): Promise<void> {
  if (method === 'sdk') await changeProfile(connectWechatWithSdk);
  // The server sends an update once the user has finished there.
  else await openExternalUrl((await getWechatOAuthParams()).url);
}
