import { Avatar } from '@/components/ui/avatar/Avatar';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { usePelluAction } from '@/hooks/usePelluAction';
import { getDisplayName } from '@/sync/settings/profile';
import { useProfile } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { unlinkGithub } from './accountFlows';

/** The user's public name, and the GitHub account that it comes from. */
export function AccountProfileGroup() {
  const profile = useProfile();
  const { github, avatar } = profile;
  const [isDisconnecting, disconnect] = usePelluAction(unlinkGithub);
  const name = getDisplayName(profile);
  if (!name && !github?.login) return null;
  return (
    <ItemGroup title={t('settingsAccount.profile')}>
      {name && <Item title={t('settingsAccount.name')} detail={name} />}
      {!!github?.login && (
        <Item
          title={t('settingsAccount.github')}
          subtitle={t('settingsAccount.tapToDisconnect')}
          detail={`@${github.login}`}
          icon={
            avatar?.url ? (
              <Avatar
                id={profile.id}
                size={ui.control.compact}
                imageUrl={avatar.url}
                thumbhash={avatar.thumbhash}
              />
            ) : (
              <RowIcon name="logo-github" />
            )
          }
          showChevron={false}
          loading={isDisconnecting}
          onPress={disconnect}
          testID="settings-account-github"
        />
      )}
    </ItemGroup>
  );
}
