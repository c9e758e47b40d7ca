import { router } from 'expo-router';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { isRouteHiddenOnStorefront } from '@/config/storefrontPolicy';
import { useLocalSetting } from '@/sync/store/settingsHooks';
import { t } from '@/text';

/** The link to the developer menu, shown beside the version row that switches it on. */
export function DeveloperGroup() {
  const isDeveloper = useLocalSetting('devModeEnabled');
  if (!isDeveloper || isRouteHiddenOnStorefront('/dev')) return null;
  return (
    <ItemGroup title={t('settings.developer')}>
      <Item
        title={t('settings.developerTools')}
        icon={<RowIcon name="construct-outline" />}
        onPress={() => router.push('/dev')}
        testID="settings-developer"
      />
    </ItemGroup>
  );
}
