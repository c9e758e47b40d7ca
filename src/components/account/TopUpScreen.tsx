/** Tops up the balance, by the App Store on iOS and otherwise on the account page of the official cloud. */
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { topUpAllowed } from '@/config/storefrontPolicy';
import { runAction } from '@/hooks/useAction';
import { inAppPurchase } from '@/platform/inAppPurchase';
import { hasCloudAccountPage, openCloudAccountPage } from '@/sync/topUp/cloudAccount';
import { t } from '@/text';
import { BalanceGroup, TopUpForm } from './TopUpForm';

export function TopUpScreen() {
  return (
    <ItemList testID="screen-settings-topup">
      {inAppPurchase ? <TopUpForm appStore={inAppPurchase} /> : <TopUpElsewhere />}
    </ItemList>
  );
}

function TopUpElsewhere() {
  const hasPage = topUpAllowed() && hasCloudAccountPage();
  return (
    <>
      {hasPage && (
        <BalanceGroup>
          <Item
            title={t('i18nFinal.addBalance')}
            subtitle={t('i18nSettings.cloudAccount')}
            onPress={() => void runAction(openCloudAccountPage)}
            testID="topup-cloud-account"
          />
        </BalanceGroup>
      )}
      <ItemGroup>
        <Item title={t('i18nSettings.inAppTopUpIsUnavailableInThisVersion')} testID="topup-unavailable" />
      </ItemGroup>
    </>
  );
}
