import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useStore } from 'zustand';
import { formatYuan } from '@/components/models/quota/yuan';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { layout } from '@/components/ui/layout/ContentColumn';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useBalanceStatus } from '@/hooks/useBalanceStatus';
import type { InAppPurchase } from '@/platform/inAppPurchase';
import { TOPUP_TIERS } from '@/sync/topUp/topUp';
import { createTopUpDesk } from '@/sync/topUp/topUpDesk';
import { topUpMessage } from '@/sync/topUp/topUpMessages';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

export function TopUpForm({ appStore }: { appStore: InAppPurchase }) {
  const [desk] = useState(() => createTopUpDesk(appStore));
  const { prices, buying, restoring, notice } = useStore(desk.state);
  useEffect(() => {
    desk.open();
    return desk.close;
  }, [desk]);

  const message = notice && topUpMessage(notice);
  const isBusy = buying !== null || restoring;
  return (
    <>
      <BalanceGroup />
      {message && (
        <View style={styles.column}>
          <Surface tone="grouped" border>
            <Text accessibilityRole="alert" style={styles.message} testID="topup-notice">
              {message}
            </Text>
          </Surface>
        </View>
      )}
      <ItemGroup
        title={t('i18nSettings.chooseTopUpAmount')}
        footer={t('i18nSettings.payThroughTheAppStoreBeWithdrawnOrTransferred')}
      >
        {TOPUP_TIERS.map(({ productId, yuan }) => (
          <Item
            key={productId}
            title={t('i18nSettings.topupTier', { amount: yuan })}
            detail={prices.get(productId) ?? formatYuan(yuan)}
            loading={buying === productId}
            disabled={isBusy}
            showChevron={false}
            onPress={() => void desk.buy(productId)}
            testID={`topup-tier-${yuan}`}
          />
        ))}
      </ItemGroup>
      <ItemGroup>
        <Item
          title={t('i18nSettings.restorePendingPurchases')}
          subtitle={t('i18nSettings.useThisIfYouPaidBalanceHasNotChanged')}
          loading={restoring}
          disabled={isBusy}
          showChevron={false}
          onPress={() => void desk.restore()}
          testID="topup-restore"
        />
      </ItemGroup>
    </>
  );
}

/** The remaining balance, with actions below it. */
export function BalanceGroup({ children }: { children?: ReactNode }) {
  const { data: balance } = useBalanceStatus();
  return (
    <ItemGroup title={t('i18nSettings.accountBalance')}>
      <Item
        title={t('i18nSettings.currentBalance')}
        detail={balance ? formatYuan(balance.balanceYuan) : '–'}
        testID="topup-balance"
      />
      {children}
    </ItemGroup>
  );
}

const styles = StyleSheet.create((theme) => ({
  column: {
    width: '100%',
    maxWidth: layout.maxWidth,
    alignSelf: 'center',
    paddingTop: ui.space[4],
    paddingHorizontal: ui.space[4],
  },
  message: { ...ui.type.bodySmall, color: theme.colors.text },
}));
